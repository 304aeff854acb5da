/*
 * Reads a user's sentence into an `Instruction`: the episodes and the scene it means, and the
 * words that remain for a `Form` to match. The steps run in a fixed order, episodes, then scene,
 * then names. The first two take their own words out of the sentence, because later patterns look
 * at the start of what is left. A place that can't be found or is ambiguous ends in a thrown
 * `Refusal` or `Declined`. `inScenes` and `personIn` serve the changes that follow.
 */
import { Refusal } from "../../../Refusal";
import { withoutCourtesy } from "../requests/requestsNothing";
import { genderOf } from "../people/genderOf";
import { RELATION } from "../people/relations";
import { NUMBER, readNumber } from "../../../readNumber";
import {
  type AppCharacter,
  type AppEpisode,
  type AppScene,
  type AppScript,
  firstScene,
  nextNumber,
  unwritten,
  withEpisodes,
} from "./AppScript";
import { Declined } from "./Declined";
import { placeOf, sceneAbout } from "./scenesAbout";

export interface Instruction {
  readonly script: AppScript;
  /** The request, reworded and without `place`. */
  readonly words: string;
  /** The episodes or the scene that the request names, such as "第2集". Empty if it names none. */
  readonly place: string;
  /**
   * All episodes of the script if the request names none.
   */
  readonly episodes: readonly AppEpisode[];
  /**
   * `undefined` means all scenes of `episodes`. When `readInstruction` sets it, `episodes` holds
   * just the episode of this scene.
   */
  readonly scene: AppScene | undefined;
}

/** Ends with the wish to remove something: "把第2集最后一场删了", "旁白都不要了", "唐豆的台词删掉几句". */
export const REMOVED =
  /^[把将]?(.*?)(?:都|全部?|统统|给|我)*(?:删掉|删除|删了|删减|删|去掉|拿掉|砍掉|砍|剪掉|减掉|取消|不要|不需要)(一半|[几两]句|一些|一点)?了?$/;
/** Asks for an episode by its number: "写第4集，讲他们去海边". */
const WRITTEN = new RegExp(
  `^(?:接着|继续|再)*[写加]第\\s*(${NUMBER})\\s*集|^第\\s*(${NUMBER})\\s*集(?:写(?!得)|(?=讲))`,
);
/** Asks for an event at the end: "让林夏和周屿最后在一起", "让周屿在第1集结尾表白". */
const AT_LAST =
  /^((?:让|安排)[^，把]{2,40}?)(?:最后|最终|(?<=^让[^的]{1,30})结尾)(?![的那这]|一(?!起))(?=.{2})/;

/** "把结局改成……" changes the ending, and not the word "结局" in the texts. */
export const PART_OF_STORY =
  /(?:结局|结尾|最[后终]|开头|中间|[前后]面|剧情|情节|故事|剧本?|台词|对白|对话|旁白|全部|第?一句|性格|节奏|[风格基调语气]{2}|感觉|气氛|关系|感情线?|类型|题材|简介|名字|标题|片名|剧名|题目|背景|时代|年代|(?:地[点方]|时间)都?|[他她们]|^把|^重新?)$/;

type Choice = (all: readonly AppEpisode[], numbers: readonly number[]) => readonly AppEpisode[];

/** Matches "第三集" and "3集", but not the "3集" in "再写3集". */
const EPISODE = `(?:第\\s*(${NUMBER})|(?<![\\d前后每共写加来续多再到至-])(\\d+))\\s*[集话]`;
/**
 * The first pattern that matches wins, so "倒数第2集" has to stand before the plain number, which
 * would find "第2集" in it. Of five episodes, "倒数第2集" takes the last two and keeps the first of
 * them, episode 4. "前面几集" gives episodes 1 to 3 and "后面几集" 3 to 5, so both include the middle one.
 */
const EPISODES: readonly (readonly [string, Choice])[] = [
  [`倒数第(${NUMBER})[集话]`, (all, [count = 0]) => all.slice(-count).slice(0, 1)],
  [
    `${EPISODE}(?:[和跟与、]${EPISODE})*`,
    (all, numbers) => all.filter(({ episodeNumber = 0 }) => numbers.includes(episodeNumber)),
  ],
  [`前面?的?(${NUMBER})集`, (all, [count]) => all.slice(0, count)],
  ["最后一[集话]|大结局(?![改换]成)", (all) => all.slice(-1)],
  [`(?:最后|后面?)(${NUMBER})集`, (all, [count = 0]) => all.slice(-count)],
  ["中间(?:那?几|的)集", (all) => all.slice(1, -1)],
  ["后面?那?几集", (all) => all.slice(Math.floor(all.length / 2))],
  ["^前面?(?:几集|(?=.*[点些]$))", (all) => all.slice(0, Math.ceil(all.length / 2))],
  ["每一?集|所有集|各集|(?:分集|所有|全部)的?(?=标题|题目)", (all) => all],
];
/**
 * Matches only at the start of the words or after an opening verb such as "把". That works for
 * "第2集第3场" because `withPlace` has already left just "第3场".
 */
const SCENE = `(?<=^(?:把|[只就]?[保留]留?下?|将|给|在|删掉?|删除|删了|去掉|重新?写(?:一下)?)?)(?:第\\s*(${NUMBER})\\s*(?:场戏?|幕|个场景)|场景\\s*(${NUMBER})|最后[一那](?:场戏?|幕|个场景))`;
/**
 * Each pattern has the verb in its first group and the place or event in its second, as
 * `withLocation` expects. They cover "码头那场", "把码头改到……" and "那场吵架的戏".
 */
const LOCATED = [
  /^(把|将|给|在|删掉?|删除|去掉|重新?写(?:一下)?|只要|只?[保留]留?下?)?([^，“]{2,12}?)的?那一?[场段幕]戏?的?/,
  /^(把|将)?([^，“]{2,10}?)(?=(?:[改搬挪移]到|[改放]在)(?!第))/,
  /^(把|将|给|在|删掉?|删除|去掉|重新?写(?:一下)?|只?[保留]留?下?)?那一?[场段幕]([^，“]{2,12}?)的戏?/,
];
/** Matches "挪到", which remains of "把吵架那场挪到第4集" without the scene and the episode. */
const ELSEWHERE = /^(?:放|挪|移|搬|调|提前)到(?:开头|结尾|最后|去|里)?$/;
/**
 * Leaves out "其他" and "吉他", plurals such as "她们", and pronouns inside quotation marks.
 */
const PRONOUN =
  /(?<=^(?:有人[^，]{0,30}，)?[^，]{0,40})(?<![其吉])([他她])(?![们俩])(?![^“《]*[”》])/;
/** Matches the first "她" in "她被关进大牢，太子偷偷去看她". */
const FIRST_PRONOUN = /^([他她])(?![们俩])/;

export function readInstruction(script: AppScript, text: string): Instruction {
  const next = nextNumber(script);
  // Has to happen before `withPlace`, which would refuse an episode that doesn't exist yet. With
  // three episodes, "写第4集，讲他们去海边" becomes "再写一集，讲他们去海边"; any other number stays and is looked up.
  const words = withoutCourtesy(text).replace(WRITTEN, (all, ...numbers: string[]) =>
    readNumber(numbers[0] ?? numbers[1] ?? "") === next ? "再写一集" : all,
  );
  const whole = { script, words, place: "", episodes: script.episodes, scene: undefined };
  const { words: left, ...instruction } = withNames(withScene(withPlace(whole)));
  // Brings wishes into the word order that the forms know: "唐豆的台词删掉几句" becomes "删掉几句唐豆的台词". The
  // names are filled in before this, while a pronoun still stands at the start.
  return { ...instruction, words: left.replace(REMOVED, "删掉$2$1").replace(AT_LAST, "最后$1") };
}

function withPlace(instruction: Instruction): Instruction {
  for (const [pattern, choose] of EPISODES) {
    const { name, words } = takeOut(instruction.words, pattern);
    if (!name) continue;
    // Reads the numbers from the whole name again, because a repeated group keeps only its last
    // match, and "第1集、第2集和第3集" would lose one.
    const numbers = (name.match(new RegExp(NUMBER, "g")) ?? []).map(readNumber);
    const episodes = choose(instruction.episodes, numbers);
    // Fewer episodes than numbers means that one of them is missing: "第2集和第9集" in a script of five
    // finds one for two numbers and is refused as a whole.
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
  // Without a named episode, "最后一场" means the end of the whole script, so only the last episode is
  // kept. "第3场" could be in any of several episodes and is declined, with one example for each.
  if (others.length > 0 && name.startsWith("最后") && !instruction.place)
    return withScene({ ...instruction, episodes: instruction.episodes.slice(-1) });
  if (others.length > 0)
    throw new Declined(
      `“${name}”是哪一集的？请连集数一起说`,
      ...instruction.episodes.map(
        ({ episodeNumber }) => `第${episodeNumber}集${instruction.words}`,
      ),
    );
  // "最后一场" brings no number, so the count of scenes is used, which gives the last one. Numbers
  // start at 1 and the array at 0.
  const [number = episode?.scenes.length ?? 0] = numbers;
  const scene = episode?.scenes[number - 1];
  if (episode?.scenes.length === 0) throw unwritten(instruction.place || "剧本", episode);
  if (!scene) throw new Refusal(422, `${instruction.place || "剧本"}里没有${name}`);
  return { ...instruction, words, place: instruction.place + name, scene };
}

/** Finds a scene by its place or event: "把码头那场改到天台", "房东来赶人那场再激烈点". */
function withLocation(instruction: Instruction): Instruction {
  const { script, words, episodes } = instruction;
  const [found = "", verb = "", what] =
    LOCATED.map((located) => located.exec(words)).find(Boolean) ?? [];
  if (!what || PART_OF_STORY.test(what) || ELSEWHERE.test(words.slice(found.length)))
    return instruction;
  const isWritten = episodes.some(({ scenes }) => scenes.length > 0);
  // There is nothing to search before any scene is written.
  if (!isWritten) return withoutScenes(instruction, words.slice(found.length));
  const meant = sceneAbout(
    what,
    script,
    episodes,
    (place = firstScene({ ...script, episodes })) => verb + place + words.slice(found.length),
  );
  // The verb is kept in front of the rest, so "把码头那场改到天台" leaves "把改到天台" for the forms.
  return {
    ...instruction,
    words: verb + words.slice(found.length),
    place: placeOf(meant),
    episodes: [meant.episode],
    scene: meant.scene,
  };
}

/**
 * A wish to add something loses its "后面" and goes on as "加……", since it needs no existing scene. A
 * wish to change or move one is declined, and other words pass unchanged.
 */
function withoutScenes(instruction: Instruction, request: string): Instruction {
  if (/^[之以]?[前后]面?[再多]?加/.test(request))
    return { ...instruction, words: request.replace(/^[之以]?[前后]面?/, "") };
  if (!/^(?:[改换挪搬放移更再]|时间|地点)/.test(request)) return instruction;
  throw new Declined(
    "这里还没有写出场景，写好以后就能改",
    `第${instruction.episodes[0]?.episodeNumber}集写吧`,
  );
}

/** Turns "她去了海边" into "林夏去了海边" if 林夏 is the lead. */
function withNames(instruction: Instruction): Instruction {
  const { script } = instruction;
  // If the sentence names a character, a later pronoun may mean that person, so only one at the
  // very start is replaced.
  const isNamed = script.characters.some(({ name }) => name && instruction.words.includes(name));
  const words = instruction.words.replace(
    isNamed ? FIRST_PRONOUN : PRONOUN,
    (pronoun, said: string, at: number, all: string) => {
      const lead = leadFor(said, script) ?? pronoun;
      // Adds "的" before a relation: with 周屿 as the lead, "他女儿" becomes "周屿的女儿".
      return WHOSE.test(all.slice(at + 1)) ? `${lead}的` : lead;
    },
  );
  // Only looks at the start or after a few verbs, so "加个女主，叫小美" gets past this check.
  const [unknown] =
    /^(?:[把将让给]|安排|删掉)?([男女]主|主角|反派|配角)/.exec(words)?.slice(1) ?? [];
  if (unknown) throw new Refusal(422, `看不出“${unknown}”是哪一位，请直接说名字`);
  return { ...instruction, words };
}

/** Matches "女儿" after the pronoun in "他女儿". */
const WHOSE = new RegExp(`^(?:${RELATION})`);

/**
 * Only the first character can be the lead. An unknown gender fits both pronouns; a known one that
 * differs gives `undefined`, and the pronoun stays in the text.
 */
function leadFor(pronoun: string, script: AppScript): string | undefined {
  const gender = pronoun === "她" ? "女" : "男";
  const [hero] = script.characters;
  return hero && (genderOf(hero) ?? gender) === gender ? hero.name : undefined;
}

/**
 * Removes the first match together with the words around it, such as "在" and "里，". Without a match
 * `name` is empty and the text stays whole. Matches inside quotation marks are skipped, and "中"
 * stays if it begins a word: "第2集中毒" leaves "中毒".
 */
function takeOut(text: string, pattern: string) {
  const around = new RegExp(
    `[在给]?(${pattern})(?:里面?|中(?![间毒奖枪箭弹了午秋年计国学]))?的?[，：:]?(?![^“《]*[”》])`,
  );
  const [found = "", name = "", ...numbers] = around.exec(text) ?? [];
  return {
    name,
    numbers: numbers.filter(Boolean).map(readNumber),
    words: text.replace(found, ""),
  };
}

export function inScenes(
  { script, episodes, scene }: Instruction,
  change: (scene: AppScene) => AppScene,
): AppScript {
  // Scenes are compared by identity, so `scene` has to come from this `script`, and its episode
  // has to be among `episodes`.
  return withEpisodes(script, episodes, (episode) => ({
    ...episode,
    scenes: episode.scenes.map((each) => (!scene || each === scene ? change(each) : each)),
  }));
}

/**
 * Needs the exact name and gives `undefined` for a stranger. A known person together with a place
 * is refused, because a character has one entry for the whole script.
 */
export function personIn(
  { script, words, place }: Instruction,
  who: string,
): AppCharacter | undefined {
  const person = script.characters.find(({ name }) => name && name === who);
  if (person && place)
    throw new Refusal(422, `人物在每一集里都一样，不能只改${place}。要改整部剧，请说：${words}`);
  return person;
}
