/*
 * Puts a quoted line into the mouth of a character or narrator, in one scene of the script. The
 * forms differ in how the speaker is named, but the handlers all lead to addLine, which picks the
 * scene and changes it through inScenes. addLine gives undefined for an unknown speaker, and its
 * callers decide whether that means another reading or an answer to the person.
 */
import { randomUUID } from "node:crypto";
import { ENDING, heroOf, OPENING, spotFor } from "./addScenes";
import { type AppScript, firstScene, latestWritten, unwritten } from "./AppScript";
import { Declined } from "./Declined";
import type { Form } from "./Form";
import { inScenes, type Instruction } from "./Instruction";

/** They speak beside the cast. */
export const NARRATORS = ["旁白", "字幕", "画外音"];
/** "加一句台词，就说“别走”" */
const SAYING = "，?(就?[说是写讲]|内容是?)?[:：]?“{…}”";

/**
 * The braces of a form match the handler's parameters after the instruction, in order, and the
 * quoted words come last.
 */
export const LINE_FORMS: readonly Form[] = [
  [
    "当时让?{}(回答|回)?(说|喊|问)?(道|一句)?，?[:：]?“{…}”",
    addLine,
    "第1集第1场让林夏说“走。”",
    "结尾让林夏喊“别走！”",
  ],
  [
    "把最后一句(台词|对白|话)?(留给|让|给|由){}，?来?(说|喊|问)，?[:：]?“{…}”",
    addLine,
    "第2集最后一句台词留给林夏，说“回家。”",
  ],
  [
    "当时让?{}([对向跟][^“]{1,6}(说|喊|问)(道|一句)?|(问|喊)[^“]{1,4})，?[:：]?“{…}”",
    addLineToScene,
    "第1集第1场让林夏对周屿说“谢谢”",
  ],
  [
    "当时加一?句?(台词|话)，?让?{}(说|喊|问)(道|一句)?，?[:：]?“{…}”",
    addLineOf,
    "第2集加一句台词，周屿说“走。”",
  ],
  [
    `当时(给|让){}加一?[句段](内心)?(独白|台词|话)${SAYING}`,
    addLineOf,
    "第1集第1场给林夏加一句台词：“走。”",
  ],
  [
    `当时(加一?[句段个条]?(开场|开头|结尾)?的?|用|以)?{旁白|字幕|画外音}(收尾?|结束|开场)?${SAYING}`,
    addLine,
    "第1集结尾加一段旁白：“天亮了。”",
    "开头加个旁白：“那年的雨，下了很久。”",
  ],
  [
    `当时加一?[句段个]?{}的(内心)?(独白|台词|心里话|话)${SAYING}`,
    addLineOf,
    "第5集最后加一句林夏的独白：“对不起。”",
  ],
  [`当时加一?[句段]${SAYING}`, addNarration, "第3集最后加一句：“灯灭了。”"],
];

/** Without a scene for it, "让林夏对周屿说“谢谢”" is a scene of its own. */
function addLineToScene(
  instruction: Instruction,
  characterName: string,
  content: string,
): AppScript | undefined {
  return instruction.scene ? addLine(instruction, characterName, content) : undefined;
}

/** "第3集最后加一句：灯灭了。" */
function addNarration(instruction: Instruction, ...words: string[]): AppScript | undefined {
  // The quoted words are the last capture, whatever comes before them.
  const content = words.at(-1)!;
  // Whoever speaks to somebody isn't the narrator.
  if (!/[你您我]/.test(content)) return addLine(instruction, "旁白", content);
  const { script, place } = instruction;
  throw new Declined(
    "这句话由谁来说",
    `${place || firstScene(script)}让${heroOf(script)}说“${content}”`,
  );
}

/** "加一句父亲的独白：“对不起。”": nobody can speak who isn't in the cast. */
function addLineOf(instruction: Instruction, who: string, ...words: string[]): AppScript {
  // An unknown speaker is the one case in which addLine gives undefined, so the person is offered
  // an order that adds the character first.
  const added = addLine(instruction, who, words.at(-1)!);
  if (!added) throw new Declined(`人物里还没有“${who}”，可以先加上`, `加一个角色，${who}`);
  return added;
}

/** "第3集第4场让林夏说“别怕”": at the end of the scene, unless the story or an episode is to begin with it. */
export function addLine(
  instruction: Instruction,
  characterName: string,
  content: string,
): AppScript | undefined {
  const { script, words, place, episodes, scene } = instruction;
  const isKnown = script.characters.some(({ name }) => name === characterName);
  if (!isKnown && !NARRATORS.includes(characterName)) return undefined;
  const isFirst = OPENING.test(words) || /开[场头]的?旁白/.test(words);
  const isPlaced = place || isFirst || ENDING.test(words);
  // Without an episode, an opening or an ending in the order, the line goes to the last of the
  // episodes that latestWritten gives.
  const episode = isPlaced ? spotFor(instruction).episode : latestWritten(script).at(-1);
  // A named scene wins. Otherwise an opening takes the episode's first scene, and anything else
  // its last.
  const spoken = scene ?? episode?.scenes.at(isFirst ? 0 : -1);
  // This has to come before inScenes, which would change every scene of the episodes if it were
  // given none.
  if (!spoken) throw unwritten(place || "剧本", episode ?? {});
  const line = { id: randomUUID(), characterName, content };
  // inScenes compares scenes by identity, so the one passed on must be the script's own object and
  // not a copy.
  return inScenes({ ...instruction, episodes, scene: spoken }, (each) => ({
    ...each,
    dialogues: isFirst ? [line, ...each.dialogues] : [...each.dialogues, line],
  }));
}
