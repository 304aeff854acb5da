import { Refusal } from "../../Refusal";
import { NUMBER, readNumber } from "../story/numbers";
import { type AppEpisode, type AppScene, type AppScript, withEpisode } from "./AppScript";

/** One thing that a person wants changed, and where. */
export interface Instruction {
  readonly script: AppScript;
  /** Without the place and without courtesies. */
  readonly words: string;
  /** As the person names it; empty where they mean the whole script. */
  readonly place: string;
  readonly episodes: readonly AppEpisode[];
  /** Only where one is named. */
  readonly scene: AppScene | undefined;
}

const UNQUOTED = "(?![^“《]*[”》])";
const COURTESY =
  /^(?:请|麻烦|你?能不能|可不可以|可以|帮我|帮忙|给我|我(?:想要?|要|觉得)|希望|想)+|(?:一下|好吗|可以吗|行吗|好不好|谢谢|(?<![酒网])吧|吗|呗|啊|[\s，。！？~～])+$/g;

/** "把第2集最后一场删了" */
const REMOVED = /^[把将]?(.+)(?:删掉|删除|删了|去掉|拿掉)了?$/;

/** With these a clause begins another instruction; any other clause goes on with the one before. */
const BEGINNING =
  /^(?:再|然后|还有|另外|同时|并且?|顺便|也|，)*(?:把|将|删|去掉|给|[增添]?加|最后一集|第.{1,3}[集话])|改[成名为叫]|[换写]成|[更点些]$/;

type Choice = (all: readonly AppEpisode[], numbers: readonly number[]) => readonly AppEpisode[];

/** "3集" names an episode, as "第三集" does. "再写3集" and "三集" only count them. */
const EPISODE = `(?:第\\s*(${NUMBER})|(?<![\\d前后每共写加来续多再到至-])(\\d+))\\s*[集话]`;
const EPISODES: readonly (readonly [string, Choice])[] = [
  [
    `${EPISODE}(?:[和跟与、]${EPISODE})?`,
    (all, numbers) => all.filter(({ episodeNumber = 0 }) => numbers.includes(episodeNumber)),
  ],
  [`前(${NUMBER})集`, (all, [count]) => all.slice(0, count)],
  ["最后一[集话]|大结局", (all) => all.slice(-1)],
  ["每一?集|所有集", (all) => all],
];
const SCENE = `(?<=^(?:把|将|给|在|删掉|删除|删了|去掉)?)(?:第\\s*(${NUMBER})\\s*(?:场戏?|幕|个场景)|场景\\s*(${NUMBER})|最后一(?:场戏?|幕|个场景))`;
const ROLE =
  /(?<=^(?:把|将|让|给|安排|删掉)?)(?:[男女]主角?|主角|主人公|[男女][二三四]号?|反派|配角|搭档|对手|情敌)/;

export function instructionsIn(instructions: string): string[] {
  const clauses = instructions
    .replace(/["「『]([^"「」『』]*)["」』]/g, "“$1”")
    .replace(new RegExp(`(?<![a-z])[ \u3000]+${UNQUOTED}`, "gi"), "")
    .split(new RegExp(`[，,；;。！!？?\\n]+${UNQUOTED}`))
    .map((clause) => clause.trim())
    .filter(Boolean);
  return clauses.reduce<string[]>(
    (found, clause) =>
      found.length === 0 || BEGINNING.test(clause)
        ? [...found, clause]
        : [...found.slice(0, -1), `${found.at(-1)}，${clause}`],
    [],
  );
}

export function readInstruction(script: AppScript, text: string): Instruction {
  const words = text.replace(COURTESY, "").replace(REMOVED, "删掉$1");
  const whole = { script, words, place: "", episodes: script.episodes, scene: undefined };
  return withName(withScene(withPlace(whole)));
}

function withPlace(instruction: Instruction): Instruction {
  for (const [pattern, choose] of EPISODES) {
    const { name, numbers, words } = takeOut(instruction.words, pattern);
    if (!name) continue;
    const episodes = choose(instruction.episodes, numbers);
    if (episodes.length === 0 || episodes.length < numbers.length)
      throw new Refusal(422, `剧本里没有${name}`);
    return { ...instruction, words, place: name, episodes };
  }
  return instruction;
}

function withScene(instruction: Instruction): Instruction {
  const { name, numbers, words } = takeOut(instruction.words, SCENE);
  if (!name) return instruction;
  const [episode, ...others] = instruction.episodes;
  if (others.length > 0)
    throw new Refusal(422, `“${name}”是哪一集的？请连集数一起说，比如：第2集${name}`);
  const [number = episode?.scenes.length ?? 0] = numbers;
  const scene = episode?.scenes[number - 1];
  if (!scene) throw new Refusal(422, `${instruction.place || "剧本"}里没有${name}`);
  return { ...instruction, words, place: instruction.place + name, scene };
}

/** "把主角改名为小雨" is about the one who has this role. */
function withName(instruction: Instruction): Instruction {
  const [role] = ROLE.exec(instruction.words) ?? [];
  if (!role) return instruction;
  const { characters } = instruction.script;
  const [person, ...others] = characters.filter((each) => plainRole(each.role) === plainRole(role));
  if (!person?.name || others.length > 0)
    throw new Refusal(422, `看不出“${role}”是哪一位，请直接说名字`);
  return { ...instruction, words: instruction.words.replace(role, person.name) };
}

const plainRole = (role = "") => role.replace(/角$|人公$|号$/, "");

/** Takes the name of a place out of what is said. */
function takeOut(text: string, pattern: string) {
  const around = new RegExp(`[在给]?(${pattern})(?:里面?|中)?的?，?${UNQUOTED}`);
  const [found = "", name = "", ...numbers] = around.exec(text) ?? [];
  return {
    name,
    numbers: numbers.filter(Boolean).map(readNumber),
    words: text.replace(found, ""),
  };
}

/** Changes the scenes of which the person speaks, and no others. */
export function inScenes(
  { script, episodes, scene }: Instruction,
  change: (scene: AppScene) => AppScene,
): AppScript {
  const changed = ({ scenes }: AppEpisode) =>
    scenes.map((each) => (!scene || each === scene ? change(each) : each));
  return episodes.reduce(
    (whole, episode) => withEpisode(whole, episode, { scenes: changed(episode) }),
    script,
  );
}
