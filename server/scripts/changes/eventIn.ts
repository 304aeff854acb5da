import { literal } from "../story/patternOf";
import { occasionIn } from "../story/tales";
import { asSentence } from "../story/sentencesOf";
import { HEROES, placeIn } from "../story/premise";
import { SAID_OF_TEXT } from "../saidOfText";
import type { AppScript } from "./AppScript";
import { PAIRS, PART, RELATION } from "./relations";

const SHORTEST_EVENT = 3;
/** Whoever says so much tells what happens, and to whom. */
const LONG_EVENT = 8;

/** What people say around an event: "要有……的一场". */
const AROUND =
  /^(?:[，：:（]|一?[个段](?:回忆|闪回|梦境|片段)，?|就?是|要有|会有|有|关于|讲述?的?是?)+|(?:的?这?一|的这?)[场幕段]戏?$|的?(?:这?个?(?:情节|剧情|桥段|场景|场面|画面|镜头|故事))$|的戏码?$|）$/g;
/** "江晚要剪短头发" */
const INTENT = "(?:也|就|应该|必须|最好|要(?![求饭命好是债钱回挟么]))+";
const THE_TWO = /^(?:他们|她们|他俩|她俩|两个?人|俩人?|男女主角?)(?:[俩两]个?人?)?/;
/** "在海边散步", "去看电影": said of the two whom the story is about. */
const TOGETHER = /^(?:在|去|到|一起|[雨雪夜]中)/;
/** Beside the cast. */
const SOMEBODY = new RegExp(
  `${RELATION}|${PART}|${Object.keys(PAIRS).join("|")}|有人|众人|大家|${HEROES.source}`,
);
/** Nobody does it. */
const BY_ITSELF = /下[大暴小]?[雨雪]|刮风|大火|[着起]火|停电|地震|爆炸/;
/** What happens says so; what somebody is like, or should be, doesn't. */
const HAPPENING =
  /[了着过]|^一起|第一次|[给向跟对把被在到去来回]|发现|看见|遇|留下|[说问喊答][^“]{0,6}“/;
/** What is over once it has happened. */
const DONE = /(?<![没不]|没有)(?:在一起|分手|和好|相认|重逢|团聚|结婚|离婚|复合|逃走|离开)$/;

/** Gives what is to happen as a sentence of the script, or nothing where a wish isn't about that. */
export function eventIn(wish: string, { characters }: AppScript): string | undefined {
  const names = characters.flatMap(({ name }) => name || []);
  const pair = names.slice(0, 2).join("和");
  const event = wish
    .replace(AROUND, "")
    .replace(new RegExp(`(${names.map(literal).join("|") || "$^"})${INTENT}`, "g"), "$1")
    .replace(THE_TWO, pair)
    .replace(DONE, "$&了");
  const withoutNames = (other: string) =>
    names.reduce((rest, name) => rest.replaceAll(name, other), event);
  const deed = withoutNames("");
  // Names and quotes may hold any word.
  const told = withoutNames("某").replace(/“[^”]*”/g, "");
  if (event.length < SHORTEST_EVENT || SAID_OF_TEXT.test(told)) return undefined;
  const place = placeIn(event);
  if (place && new RegExp(`^在?${place}[里上中]?$`).test(event)) return `${pair}来到${place}。`;
  const isOfCast = deed !== event;
  if (!isOfCast && (TOGETHER.test(event) || occasionIn(event.slice(0, 2))))
    return asSentence(pair + event);
  const isPlain = isOfCast && !/^(?:的|[一两三几]?[个位]$|.?$)/.test(deed);
  const isTold = SOMEBODY.test(event) || event.length >= LONG_EVENT;
  const isOthers = isTold ? isHappening(event) : isKnown(event);
  return isPlain || isOthers ? asSentence(event) : undefined;
}

const isKnown = (text: string) => BY_ITSELF.test(text) || occasionIn(text) !== undefined;

const isHappening = (text: string) => isKnown(text) || HAPPENING.test(text);

/** What somebody of the cast does, where a text begins with them and isn't about something of theirs. */
export function deedIn(text: string, { characters }: AppScript): string | undefined {
  const who = characters.find(({ name }) => name && text.startsWith(name))?.name ?? THE_TWO;
  const deed = text.replace(who, "");
  return deed === text || deed.startsWith("的") ? undefined : deed;
}

/** Whether this surely happens, and isn't only said of somebody. */
export const isSureDeed = (deed: string): boolean =>
  /^要(?:(?![多少早晚快慢]).{4,}|[唱跳哭笑跑逃打吃喝睡买卖去回见找送].)/.test(deed) ||
  isHappening(deed);
