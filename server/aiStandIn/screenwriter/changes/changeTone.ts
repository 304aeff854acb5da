/*
 * Gives spoken lines the emotions that belong to a mood and leaves their words alone. `changeTone`
 * applies this to the scenes of an instruction, and changeSpeech.ts uses `inTone` directly for
 * selected lines.
 */
import type { Mood } from "../story/tales";
import type { AppScript } from "./AppScript";
import { Declined } from "./Declined";
import { inScenes, type Instruction } from "./Instruction";

/** Emotions by mood. */
const MANNERS: Readonly<Record<string, readonly string[]>> = {
  悲伤: ["哽咽", "眼圈红了", "轻声"],
  搞笑: ["一本正经", "憋着笑", "得意"],
  甜蜜: ["温柔", "红着脸", "笑着"],
  紧张: ["压低声音", "急促", "发抖"],
  温暖: ["温和", "轻声", "笑着"],
  天真: ["眨着眼睛", "奶声奶气", "认真"],
  直爽: ["大大咧咧", "粗声粗气", "爽快"],
  平静: ["平静", "淡淡地", "不紧不慢"],
  争吵: ["愤怒", "提高了声音", "冷笑"],
  吵架: ["愤怒", "提高了声音", "冷笑"],
  打斗: ["怒吼", "喘息", "咬着牙"],
};

/** Changes how people speak in a scene, and not what happens: "第2集第1场更紧张". */
export function changeTone(instruction: Instruction, { name }: Mood): AppScript {
  // Without a single chosen scene the second check doesn't apply.
  if (!MANNERS[name] || instruction.scene?.dialogues.length === 0)
    throw new Declined("请说说这场戏发生什么", `${instruction.place}改成两个人大吵一架`);
  return inScenes(instruction, (scene) => ({
    ...scene,
    dialogues: inTone(scene.dialogues, name),
  }));
}

export function inTone<Line extends object>(lines: readonly Line[], mood: string) {
  const manners = MANNERS[mood] ?? [];
  return lines.map((line, index) => {
    // Emotions repeat in turn, so the fourth line gets the first one again. For an unknown mood
    // the index is NaN, and the lines stay unchanged.
    const emotion = manners[index % manners.length];
    return emotion ? { ...line, emotion } : line;
  });
}
