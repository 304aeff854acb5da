/*
 * Adds a quoted line of dialogue to a scene. `addSpoken` decides from the words before the
 * quotation whether a line is wanted and who speaks it, and `addLine` finds the scene and puts the
 * line at its start or end. Requests that look like something else give `undefined`, so that other
 * forms can try them. A missing speaker or an unwritten scene is reported by throwing.
 */
import { randomUUID } from "node:crypto";
import { playersIn } from "../story/teller";
import { type AppScript, firstScene, latestWritten, unwritten } from "./AppScript";
import { Declined } from "./Declined";
import { heroOf } from "./exampleOf";
import type { Form } from "./Form";
import { inScenes, type Instruction } from "./Instruction";
import { ENDING, OPENING, spotFor } from "./spotFor";

/**
 * May speak without being among the characters of the script.
 */
export const NARRATORS = ["旁白", "字幕", "画外音"];
export const LINE_FORMS: readonly Form[] = [
  [
    "当时{[^“，]*(，[^“，]*)?}“{…}”",
    addSpoken,
    "第1集第1场让林夏说“走。”",
    "结尾让林夏喊“别走！”",
    "第1集第1场让林夏对周屿说“谢谢”",
    "第2集加一句台词，周屿说“走。”",
    "第2集最后一句台词留给林夏，说“回家。”",
    "第1集第1场给林夏加一句台词：“走。”",
    "开头加个旁白：“那年的雨，下了很久。”",
    "第5集最后加一句林夏的独白：“对不起。”",
  ],
];

const SAYS = /(?:说|问|喊|回答?)(?:道|一句)?$/;
const ADDS = /[加添来写]上?(?:一?[句段个条]|旁白|字幕)/;
const OTHER_REQUEST = /[改换删]|去掉|不要|出现|标题|介绍|简介|梗概|角色|人物|写得|[个位名]$/;
/** Matches "对" in "让林夏对周屿说“谢谢”". */
const ADDRESSES = /[对向跟]|[问喊](?!道|一句|$)/;

function addSpoken(instruction: Instruction, said: string, content: string) {
  const before = said.replace(/[，：:]+$/, "");
  const isAdded = ADDS.test(before) || NARRATORS.some((name) => before.startsWith(name));
  // `OTHER_REQUEST` is tested first, because a request to change or remove something can also
  // contain a quotation and a verb of speaking.
  if (OTHER_REQUEST.test(before) || !(isAdded || SAYS.test(before))) return undefined;
  // In "林夏剥橘子的时候，让周屿说……", 周屿 is the speaker.
  const speaker = speakerIn(before.replace(/^.*，.*让/, ""), instruction.script);
  if (!speaker) return isAdded ? refuseUnsigned(instruction, before, content) : undefined;
  // The form captures up to the last closing mark, so another opening mark inside means several
  // lines at once.
  if (content.includes("“")) throw new Declined("台词请一句一句地说");
  // "让林夏对周屿说“谢谢”" is an event unless a scene is named; with "第1集第1场" before it, it is a line.
  const isEvent = !isAdded && !instruction.scene && ADDRESSES.test(before);
  return isEvent ? undefined : addLine(instruction, speaker, content);
}

function speakerIn(before: string, { characters }: AppScript): string | undefined {
  const speakers = [...characters, ...NARRATORS.map((name) => ({ name }))];
  return playersIn(before, speakers).find(({ name }) => name && before.includes(name))?.name;
}

function refuseUnsigned({ script, place }: Instruction, before: string, content: string): never {
  // Finds "老王" in "加一句老王的独白", so that the example can suggest adding him first.
  const [, who] = /[句段个]([^的]{2,4})的/.exec(before) ?? [];
  if (who) throw new Declined(`人物里还没有“${who}”，可以先加上`, `加一个角色，${who}`);
  throw new Declined(
    "这句话由谁来说",
    `${place || firstScene(script)}让${heroOf(script)}说“${content}”`,
  );
}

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
  const [latest] = latestWritten(script).slice(-1);
  const meant = isPlaced ? spotFor(instruction).episode : latest;
  // A named place is kept even if it has no scenes, which leads to the refusal below. Without one,
  // an unwritten episode gives way to the latest written one.
  const episode = place || meant?.scenes.length ? meant : latest;
  // A scene from the request wins. Otherwise an opening goes to the first scene, and anything else
  // to the last.
  const spoken = scene ?? episode?.scenes.at(isFirst ? 0 : -1);
  if (!spoken) throw unwritten(place || "剧本", episode ?? {});
  const line = { id: randomUUID(), characterName, content };
  // `spoken` is set as the scene so that `inScenes` changes this one and no other.
  return inScenes({ ...instruction, episodes, scene: spoken }, (each) => ({
    ...each,
    dialogues: isFirst ? [line, ...each.dialogues] : [...each.dialogues, line],
  }));
}
