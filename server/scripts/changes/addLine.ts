import { randomUUID } from "node:crypto";
import { ENDING, spotFor } from "./addScenes";
import { type AppScript, firstScene } from "./AppScript";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import { inScenes, type Instruction } from "./Instruction";

export const LINE_FORMS: readonly Form[] = [
  [
    "当时(加一?句?(台词|话)，?)?让?{}(说|喊|问)(道|一句)?，?[:：]?“{…}”",
    addLine,
    "第1集第1场让林夏说“走。”",
    "结尾让林夏喊“别走！”",
  ],
  [
    "当时让?{}([对向跟][^“]{1,6}(说|喊|问)(道|一句)?|(问|喊)[^“]{1,4})，?[:：]?“{…}”",
    addLineToScene,
    "第1集第1场让林夏对周屿说“谢谢”",
  ],
  ["(给|让)?{}加一?句(台词|话)，?[:：]?“{…}”", addLine, "第1集第1场给林夏加一句台词：“走。”"],
  ["当时加一?[句段]?{旁白}，?[:：]?“{…}”", addLine, "第1集结尾加一段旁白：“天亮了。”"],
];

/** Without a scene for it, "让林夏对周屿说“谢谢”" is a scene of its own. */
function addLineToScene(
  instruction: Instruction,
  characterName: string,
  content: string,
): AppScript | undefined {
  return instruction.scene ? addLine(instruction, characterName, content) : undefined;
}

/** "第3集第4场让林夏说“别怕”": at the end of the scene. */
export function addLine(
  instruction: Instruction,
  characterName: string,
  content: string,
): AppScript | undefined {
  const { script, words, place, episodes, scene } = instruction;
  const isKnown = script.characters.some(({ name }) => name === characterName);
  if (!isKnown && characterName !== "旁白") return undefined;
  const isPlaced = place || ENDING.test(words);
  const spoken = scene ?? (isPlaced ? spotFor(instruction).episode.scenes.at(-1) : undefined);
  if (!spoken)
    throw new Declined(
      "请说出这句话加在哪一场",
      `${firstScene(script)}让${characterName}说“${content}”`,
    );
  const line = { id: randomUUID(), characterName, content };
  return inScenes({ ...instruction, episodes, scene: spoken }, (each) => ({
    ...each,
    dialogues: [...each.dialogues, line],
  }));
}
