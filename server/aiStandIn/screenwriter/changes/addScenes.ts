/*
 * Grows the script by new scenes when the user asks for a mood, an event or simply more length.
 * Each form pairs a request pattern with a handler, which returns the changed script, returns
 * undefined if the words don't suit it, or throws Declined with requests that would work. Handlers
 * work out spots (an episode and an index), then fold addMoment over them, so that each addition
 * builds on the script the previous one returned. Moods and lengthening draw ready moments from a
 * stock, while a told event becomes a moment through momentOf. Events give way to moods: addEvent
 * and addScene back off once moodWished finds one.
 */
import { literal } from "../story/patternOf";
import { type Moment, type Mood, OCCASIONS } from "../story/tales";
import { type Player, playersIn } from "../story/teller";
import { addMoment } from "./addMoment";
import { type AppEpisode, type AppScript, latestWritten } from "./AppScript";
import { changeTone, inTone } from "./changeTone";
import { Declined } from "./Declined";
import { eventIn, isSureDeed, moodOf, storyIn, tellsDeed } from "./eventIn";
import { exampleOf } from "./exampleOf";
import type { Form } from "./Form";
import type { Instruction } from "./Instruction";
import { fittingMoments, momentOf, momentsFor } from "./momentsFor";
import { moodAlone } from "./moodAlone";
import { BESIDE, ENDING, indexIn, OPENING, type Spot, spotFor, spread } from "./spotFor";

export const SCENE_FORMS: readonly Form[] = [
  [
    "(内容|篇幅|节奏)?(写得)?((太|有点|好)(短|赶|仓促|急)了?|慢慢来|更慢一点|太快了?|更(长|丰富|充实|详细|细致?)一点?|扩写|扩充)",
    lengthen,
    "第2集太短了",
    "第2集节奏慢一点",
  ],
  [
    "(当时|[前后]面)?都?加(?!几)(一场戏|一点)([^，]{0,6}之间的)?(对白|台词|对话|内容|东西|细节|剧情|情节|互动|戏)?",
    lengthen,
    "第2集再加一场戏",
    "第2集多写点",
  ],
];

export const DEED_FORMS: readonly Form[] = [["当时，?{…}", addDeed, "第2集，林夏要剪短头发"]];

/**
 * The first pattern is nothing but a capture, so addMood itself has to turn down words that hold
 * no mood.
 */
export const MOOD_FORMS: readonly Form[] = [
  [
    "{…}",
    addMood,
    "把第3集的结尾改得更悲伤",
    "第2集加一场在医院的戏",
    "第5集感觉少了点紧张",
    "第5集轻松一下",
  ],
  [
    "(剧本|整体|结局|结尾|基调|气氛|风格)?((不要|别|不用|有点)?(再?这么|再?那么|太过?|过于)|不要|别|少来?一点){…}了?",
    relieve,
    "不要太悲伤",
  ],
  [
    "(剧本|整体)?(写得)?(太|真|实在|一点[都也]?)?不{好笑|搞笑|感人|有趣|甜|刺激|紧张|恐怖}了?",
    intensify,
    "第2集太不好笑了",
  ],
];

export const EVENT_FORMS: readonly Form[] = [
  ["当时加一场戏，?{…}", addScene, "第2集第1场后面加一场，林夏收到回信"],
  [
    "当时(都|就(?![写讲]))?(让|加上?)(?![一两二三四几][场段幕集]){…}",
    addEvent,
    "第2集让林夏在码头丢了钥匙",
  ],
];

/**
 * Without a place or an ending in the request, moodWished demands one of these signs. A mood word
 * that is merely mentioned is then not taken for a wish.
 */
const MORE = /不够|[再也].*次$|让|安排|留|要|有|更|再|加|点|些|多|来|[改写换变弄][成为得的]/;
const ONE_SCENE = /一[场段个]|[加来留]个/;
/** Adds events that suit a mood, or changes the tone of a scene: "第2集加一场求婚的戏", "第2集第1场更紧张". */
function addMood(instruction: Instruction): AppScript | undefined {
  const { script, scene, words } = instruction;
  const mood = moodWished(instruction);
  if (!mood) return undefined;
  // "第2集第1场更紧张" is about the scene itself and changes its tone. Words such as "后面" ask for a new
  // scene next to it, which is added below.
  if (scene && !BESIDE.test(words)) return changeTone(instruction, mood);
  const moments = momentsFor(script, mood);
  const spots = spotsFor(instruction, moments.length);
  // Each spot uses up a moment of its own, so there must be at least as many moments as spots.
  // With three named episodes and two moments left, nothing is added and the user is offered "前2集"
  // instead.
  if (spots.length === 0 || spots.length > moments.length)
    throw new Declined(
      `这样的新戏${moments.length > 0 ? `只剩 ${moments.length} 场了，可以先给几集` : "都用过了，请说说发生什么"}`,
      moments.length > 1 ? `前${moments.length}集更${mood.name}` : `最后一集更${mood.name}`,
      exampleOf({ ...instruction, episodes: spots.map(({ episode }) => episode) }),
    );
  return spots.reduce(
    (changed, spot, index) =>
      addMoment(changed, spot, moments[index]!, playersIn(words, castOf(spot.episode, script))),
    script,
  );
}

function spotsFor(instruction: Instruction, most: number): readonly Spot[] {
  const { script, place, words, episodes, scene } = instruction;
  // The scene or the ending settles the position, so one spot is enough. If an episode is named as
  // well, indexIn below reads the ending or opening from the words.
  if (scene || (!place && (ENDING.test(words) || OPENING.test(words))))
    return [spotFor(instruction)];
  // "加一场" without an episode means a single scene, which goes to the last episode instead of being
  // spread over the script.
  if (!place && ONE_SCENE.test(words))
    return [spotFor({ ...instruction, episodes: script.episodes.slice(-1) })];
  // A vague request may be cut down to the moments in stock. Episodes named exactly are all kept,
  // even if addMood must then decline.
  const isVague = !place || place.includes("几集");
  const meant = isVague ? spread(episodes, most) : episodes;
  return meant.map((episode) => ({ episode, index: indexIn(episode, words) }));
}

export function intensify(instruction: Instruction, what: string): AppScript | undefined {
  // Replaces the words, because the complaint would hide the wish: "太不好笑了" arrives here as "好笑"
  // and goes on as "更好笑", where "更" satisfies MORE.
  return addMood({ ...instruction, words: `更${what}` });
}

/** Which mood to add if there is too much of another one. */
const RELIEF: Readonly<Record<string, string>> = {
  悲伤: "温暖",
  紧张: "搞笑",
  争吵: "甜蜜",
  甜蜜: "争吵",
  搞笑: "温暖",
};

const DULL = /^(?:平|平淡|普通|无聊|沉?闷|单调)$/;

function relieve(instruction: Instruction, what: string): AppScript | undefined {
  // A dull story gets a twist. Other words are first reduced to the name of their mood, and a mood
  // without an entry in RELIEF yields undefined.
  const relief = DULL.test(what) ? "反转" : RELIEF[moodAlone(what)?.name ?? ""];
  // "加一场" does two jobs: "加" marks a wish for MORE, and "一场" limits a request without a place to
  // one scene.
  return relief ? addMood({ ...instruction, words: `加一场${relief}` }) : undefined;
}

/**
 * If either of the first two characters occurs in the episode's description, the whole cast may
 * appear. Otherwise playersIn chooses by that description.
 */
function castOf({ description = "" }: AppEpisode, { characters }: AppScript) {
  const isThere = ({ name }: Player) => Boolean(name && description.includes(name));
  return characters.slice(0, 2).some(isThere) ? characters : playersIn(description, characters);
}

/** Finds the wished mood: "更悲伤", "让周屿更可疑". */
function moodWished({ script, place, words }: Instruction): Mood | undefined {
  const [one, other] = playersIn(words, script.characters).map(({ name = "" }) => literal(name));
  const pair = new RegExp(`${one}[和跟与]${other}(?:之间)?`);
  // Names must go before moodAlone looks at the words. "让周屿更可疑" becomes "让更可疑", and "林夏和周屿之间"
  // disappears as a whole.
  const whose = new RegExp(`${pair.source}|(?<=^让?)${one}(?=更)`);
  const isWish = place || MORE.test(words) || ENDING.test(words);
  const mood = isWish ? moodAlone(words.replace(whose, "")) : undefined;
  // An occasion between two named people tells what happens to them. Dropping the mood here leaves
  // the request to the handlers for events.
  return mood && OCCASIONS.includes(mood) && pair.test(words) ? undefined : mood;
}

export function lengthen(said: Instruction): AppScript {
  // Without a place, the scene goes to the episode written latest. If there is none, the
  // instruction stays as it was said.
  const [latest] = said.place ? [] : latestWritten(said.script);
  const instruction = latest ? { ...said, episodes: [latest] } : said;
  if (instruction.scene && !BESIDE.test(instruction.words))
    throw new Declined("一场戏写不长，可以在后面再加一场", `${instruction.place}后面加一场戏`);
  const { script } = instruction;
  const spots = eachSpot(instruction);
  const moments = fittingMoments(script);
  // Checked before anything is added, so a request is carried out for all its spots or not at all.
  if (moments.length < spots.length)
    throw new Declined("请说说这场戏发生什么", exampleOf(instruction));
  return spots.reduce((grown, spot, index) => addMoment(grown, spot, moments[index]!), script);
}

function addEvent(instruction: Instruction, wish: string): AppScript | undefined {
  const event = moodWished(instruction) ? undefined : eventIn(wish, instruction.script);
  return event ? addToEach(instruction, momentOf(event, instruction.script)) : undefined;
}

/** Words up to this length may name a thing, such as "沙尘暴", and no event. */
const LONGEST_THING = 4;

function addScene(instruction: Instruction, wish: string): AppScript | undefined {
  // Removes "的" at the end of "加一场爸爸妈妈一起磨豆子的".
  const told = wish.replace(/^([^是]{2,})的$/, "$1");
  const event = moodWished(instruction) ? undefined : storyIn(told, instruction.script);
  // If storyIn only put "。" after a short wish, it may be a bare noun. "沙尘暴" has three characters
  // and no "了", so it becomes "一场沙尘暴。", while "下雪" begins with a verb and stays an event.
  const isThing =
    event === `${wish}。` && wish.length <= LONGEST_THING && !/了|^[下着起刮停打]/.test(wish);
  if (!event) return undefined;
  const moment = momentOf(isThing ? `一场${event}` : event, instruction.script);
  // A mood inside the wish colours the lines of the scene. The empty name stands for no mood.
  const lines = inTone(moment.lines, moodOf(wish)?.name ?? "");
  return addToEach(instruction, { ...moment, lines });
}

/**
 * The same moment goes to each spot, unlike in addMood, where every spot gets a different one.
 */
const addToEach = (instruction: Instruction, moment: Moment): AppScript =>
  eachSpot(instruction).reduce((grown, spot) => addMoment(grown, spot, moment), instruction.script);

/**
 * Unlike spotsFor, this never spreads scenes: it gives one spot for each named episode, or a
 * single one if a scene or no place is named.
 */
function eachSpot(instruction: Instruction): readonly Spot[] {
  const { words, place, episodes, scene } = instruction;
  return place && !scene
    ? episodes.map((episode) => ({ episode, index: indexIn(episode, words) }))
    : [spotFor(instruction)];
}

function addDeed(instruction: Instruction, wish: string): AppScript | undefined {
  const { script, words, place } = instruction;
  // An ending or opening already says where the event belongs, so the stricter tests below are
  // skipped.
  if (ENDING.test(words) || OPENING.test(words)) return addEvent(instruction, wish);
  // "女婿叫马小军" describes somebody, and is no event.
  if (!place && !script.characters.some(({ name }) => name && wish.includes(name)))
    return undefined;
  // A deed told about one scene is no request for another scene, and an uncertain deed is left
  // alone too.
  if (instruction.scene || !isSureDeed(wish, script)) return undefined;
  return addEvent(instruction, wish);
}

/** A scene for a new ending or beginning: "猫飞走了". */
export function endingFor(instruction: Instruction, wish: string): Moment | undefined {
  const { script } = instruction;
  const mood = moodWished(instruction);
  // Takes the first moment in stock, and gives undefined when none is left.
  if (mood) return momentsFor(script, mood)[0];
  // "猫飞走了" qualifies through its "了" even if tellsDeed finds no deed in it.
  const event = (tellsDeed(wish, script) || wish.includes("了")) && storyIn(wish, script);
  return event ? momentOf(event, script) : undefined;
}
