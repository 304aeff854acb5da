import { Refusal } from "../../Refusal";
import { withoutCourtesy } from "../ordersNothing";
import { NUMBER, readNumber } from "../story/numbers";
import {
  type AppEpisode,
  type AppScene,
  type AppScript,
  nextNumber,
  withEpisodes,
} from "./AppScript";
import { Declined } from "./Declined";
import { genderOf } from "./genderOf";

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

/** "把第2集最后一场删了", "旁白都不要了", "唐豆的台词删掉几句" */
export const REMOVED =
  /^[把将]?(.*?)(?:都|全部?|统统|给|我)*(?:删掉|删除|删了|删|去掉|拿掉|砍掉|砍|剪掉|减掉|取消|不要|不需要)(一半|[几两]句|一些|一点)?了?$/;
/** "写第4集，讲他们去海边", "第4集写他们去海边": where there are three, it is one more. */
const WRITTEN = new RegExp(
  `^(?:接着|继续|再)*[写加]第\\s*(${NUMBER})\\s*集|^第\\s*(${NUMBER})\\s*集(?:写(?!得)|(?=讲))`,
);
/** "让林夏和周屿最后在一起", "让周屿在第1集结尾表白" */
const AT_LAST = /^((?:让|安排)?[^，把]{2,}?)(?:最后|最终|(?<=^让[^的]+)结尾)(?![一的])(?=.{2})/;

type Choice = (all: readonly AppEpisode[], numbers: readonly number[]) => readonly AppEpisode[];

/** "3集" names an episode, as "第三集" does. "再写3集" and "三集" only count them. */
const EPISODE = `(?:第\\s*(${NUMBER})|(?<![\\d前后每共写加来续多再到至-])(\\d+))\\s*[集话]`;
const EPISODES: readonly (readonly [string, Choice])[] = [
  [
    `${EPISODE}(?:[和跟与、]${EPISODE})*`,
    (all, numbers) => all.filter(({ episodeNumber = 0 }) => numbers.includes(episodeNumber)),
  ],
  [`前(${NUMBER})集`, (all, [count]) => all.slice(0, count)],
  ["最后一[集话]|大结局(?![改换]成)", (all) => all.slice(-1)],
  ["^前面(?:几集)?(?=.*[点些]$)", (all) => all.slice(0, Math.ceil(all.length / 2))],
  ["每一?集|所有集", (all) => all],
];
const SCENE = `(?<=^(?:把|将|给|在|删掉?|删除|删了|去掉|重新?写(?:一下)?)?)(?:第\\s*(${NUMBER})\\s*(?:场戏?|幕|个场景)|场景\\s*(${NUMBER})|最后[一那](?:场戏?|幕|个场景))`;
const LOCATED =
  /^(把|将|给|在|删掉?|删除|去掉|重新?写(?:一下)?)?([^，“]{2,10}?)的?那一?(?:场|段|幕)戏?的?/;
/** Somebody by their part in the story, but not where that is what they are to become. */
const ROLE =
  /(?<!成为?|[当做是]|一?[个位名]|男)(?:[男女]主角?|主角|主人公|[男女][二三四]号?|反派|配角|(?<!的)(?:搭档|对手|情敌))(?!们)|[男女]主角?(?=的)/g;

/** "加一场她和程野告别的戏": nobody else was named. */
const PRONOUN = /(?<=^(?:[把将让给]|[^，]{0,4}[加来写]一?场)?)([他她])(?!们)/;
const LEADS = { 他: "男主", 她: "女主" };

export function readInstruction(script: AppScript, text: string): Instruction {
  const next = nextNumber(script);
  const words = withoutCourtesy(text).replace(WRITTEN, (all, ...numbers: string[]) =>
    readNumber(numbers[0] ?? numbers[1] ?? "") === next ? "再写一集" : all,
  );
  const whole = { script, words, place: "", episodes: script.episodes, scene: undefined };
  const { words: left, ...instruction } = withNames(withScene(withPlace(whole)));
  return { ...instruction, words: left.replace(REMOVED, "删掉$2$1").replace(AT_LAST, "最后$1") };
}

function withPlace(instruction: Instruction): Instruction {
  for (const [pattern, choose] of EPISODES) {
    const { name, words } = takeOut(instruction.words, pattern);
    if (!name) continue;
    const numbers = (name.match(new RegExp(NUMBER, "g")) ?? []).map(readNumber);
    const episodes = choose(instruction.episodes, numbers);
    if (episodes.length === 0 || episodes.length < numbers.length)
      throw new Refusal(422, `剧本里没有${name}`);
    return { ...instruction, words, place: name, episodes };
  }
  return instruction;
}

function withScene(instruction: Instruction): Instruction {
  const { name, numbers, words } = takeOut(instruction.words, SCENE);
  if (!name) return withLocation(instruction);
  const [episode, ...others] = instruction.episodes;
  if (others.length > 0)
    throw new Declined(
      `“${name}”是哪一集的？请连集数一起说`,
      ...instruction.episodes.map(
        ({ episodeNumber }) => `第${episodeNumber}集${instruction.words}`,
      ),
    );
  const [number = episode?.scenes.length ?? 0] = numbers;
  const scene = episode?.scenes[number - 1];
  if (!scene) throw new Refusal(422, `${instruction.place || "剧本"}里没有${name}`);
  return { ...instruction, words, place: instruction.place + name, scene };
}

/** "把码头那场改到天台", as long as there is only one. */
function withLocation(instruction: Instruction): Instruction {
  const [found = "", order = "", where] = LOCATED.exec(instruction.words) ?? [];
  if (!where) return instruction;
  const [meant, ...others] = instruction.episodes.flatMap((episode) =>
    episode.scenes.flatMap((scene, index) =>
      scene.location?.includes(where) ? { episode, scene, number: index + 1 } : [],
    ),
  );
  if (!meant || others.length > 0) return instruction;
  const { episode, scene, number } = meant;
  return {
    ...instruction,
    words: order + instruction.words.slice(found.length),
    place: `第${episode.episodeNumber}集第${number}场`,
    episodes: [episode],
    scene,
  };
}

/** "把主角改名为小雨" is about the one who has this role. */
function withNames(instruction: Instruction): Instruction {
  const named = (role: string) => inRole(instruction.script, role) ?? role;
  const words = instruction.words
    .replace(ROLE, named)
    .replace(
      PRONOUN,
      (pronoun, gender: keyof typeof LEADS) => inRole(instruction.script, LEADS[gender]) ?? pronoun,
    );
  const [unknown] =
    /^(?:[把将让给]|安排|删掉)?([男女]主|主角|反派|配角)/.exec(words)?.slice(1) ?? [];
  if (unknown) throw new Refusal(422, `看不出“${unknown}”是哪一位，请直接说名字`);
  return { ...instruction, words };
}

function inRole({ characters }: AppScript, role: string): string | undefined {
  const gender = /^[男女]主/.exec(role)?.[0][0];
  const inPart = characters.filter((each) => plainRole(each.role) === plainRole(role));
  // A lead may be called so for both, or only for the first of a pair.
  const leads = characters.filter(({ role: part }) => part?.includes("主"));
  const pairs = [leads, characters.slice(0, 2)];
  const pair = [
    ...pairs.map((pairing) => pairing.filter((each) => gender && genderOf(each) === gender)),
    // A name may leave it open, and the other's tells it then.
    ...pairs.map((pairing) => pairing.filter((each) => gender && !genderOf(each))),
  ];
  const [person, ...others] = [inPart, ...pair].find(({ length }) => length > 0) ?? [];
  return others.length > 0 ? undefined : person?.name;
}

const plainRole = (role = "") => role.replace(/角$|人公$|号$/, "");

/** Takes the name of a place out of what is said. */
function takeOut(text: string, pattern: string) {
  const around = new RegExp(`[在给]?(${pattern})(?:里面?|中(?!间))?的?[，：:]?(?![^“《]*[”》])`);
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
  return withEpisodes(script, episodes, (episode) => ({
    ...episode,
    scenes: episode.scenes.map((each) => (!scene || each === scene ? change(each) : each)),
  }));
}
