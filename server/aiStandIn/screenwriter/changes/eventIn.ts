/*
 * Decides whether a wish tells something that can happen in a scene, and turns it into a sentence.
 * `readEvent` strips the framing and moods and puts in the names of the first two characters.
 * `happeningIn` then accepts places, joint activities and recognizable deeds, while `storyIn` also
 * takes other text as long as it isn't about the script's wording. The predicates at the end judge
 * a raw wish without rewriting it.
 */
import { PAIRS, PART, RELATION } from "../people/relations";
import { SAID_OF_TEXT } from "../saidOfText";
import { literal } from "../story/patternOf";
import { HEROES, placeIn } from "../story/premise";
import { asSentence } from "../story/sentencesOf";
import { moodIn, occasionIn } from "../story/tales";
import type { AppScript } from "./AppScript";
import { moodAlone } from "./moodAlone";

const SHORTEST_EVENT = 3;
const SHORTEST_STORY = 2;
const SHORTEST_DEED = 2;

/** Matches "一个反转，" in "一个反转，死者其实没死". */
const KIND =
  "(?:一?[个段场条])?[新小大]?(?:回忆|闪回|梦境?|片段|插曲|反转|转折|彩蛋|悬念|伏笔|镜头|特写|细节|线索|情节|剧情|桥段|画面)(?:里|[，：:]|(?=[讲是]))";
const SCENE = "(?:戏码?|情节|剧情|桥段|场景|场面|画面|镜头)";
/** Matches "一个差评的情节" in "一个差评的情节，老周被骂哭了". */
const NAMED_SCENE = new RegExp(`^(?:一?[个段场])?([^，]{2,8}?)的${SCENE}(?=，)`);
/** Matches "要有" and "的一场" in "要有……的一场". */
const AROUND = new RegExp(
  `^(?:[，：:（]|反转(?:一下)?，|先?(?:介绍|交代)一?下|再?[来加插]上?(?=一?[个段场条句])|一?句，|(?:直接)?从(?=.*(?:开始|[讲写说]起)$)|(?:停|定格|结束)在|一?点(?=.*的)|一?个(?:镜头|画面)(?:给|是|停在|落在|定格在)|${KIND}|一[场段幕]|一?个(?=[^，]*的${SCENE}$)|(?:一上来)?就(?=[下要有是])|是(?!不是)|要有|会有|有(?!一?[个位]?人)|关于|讲述?的?是?)+|` +
    `(?<![了过])(?:的?这?一|的这?)[场幕段]戏?$|的${SCENE}$|这?个?(?:情节|剧情|桥段|场景|场面|画面|镜头)$|(?<!的)这?个?故事$|(?:开始|[讲写说]起)$|）$`,
  "g",
);
/** Matches "要" in "江晚要剪短头发". */
const INTENT = "(?:也|就|应该|必须|最好|要(?![求饭命好是债钱回挟么]))+";
/**
 * The source must start with `^`, because `THEM` cuts off its first character and `DOER` depends
 * on it as an anchor.
 */
const THE_TWO = /^(?:他们|她们|它们|他俩|她俩|两个?人|俩人?|男女主角?)(?:[俩两]个?人?)?/;
/** Matches "他们" in "十年后他们回到小镇". */
const THEM = new RegExp(
  `(?<=^(?:[^，“]{0,8}[后前时天年晚午夜候里]，?)?)${THE_TWO.source.slice(1)}`,
);
/** "在海边散步" and "去看电影" are about the two leads. */
const TOGETHER =
  /^(?:在|去|到|一起|排练|商量|聊天|约会|发现|得知|决定|[雨雪夜]中|[吃喝看逛玩跳唱爬骑放包追躲学买](?![不得了着懂到法术]))/;
/** Asks for a memory: "先回忆一下年轻的时候", "一段回忆，他们大学的时候". */
const REMEMBERED = new RegExp(
  `(?:${THE_TWO.source}|^)(?:(?:先|一[场段])?回忆(?:起|一下)?，?(?=.)|(?=[^，]*的时候$))([^，]+)$`,
);
const SOMEBODY = new RegExp(
  `${RELATION}|${PART}|${Object.keys(PAIRS).join("|")}|有(?:一?个)?人|众人|大家|${HEROES.source}|` +
    "凶手|死者|丞相|公子|小姐|王爷|受害者|嫌疑人|村民|亲戚|外?孙[子女]|[爸妈爷奶]|[店队校院部厂局]长",
);
const DOER = new RegExp(`${THE_TWO.source}|^(?:${SOMEBODY.source})`);
const BY_ITSELF = /沙尘暴|海啸|雪崩|冰雹|下[大暴小]?[雨雪]|刮风|大火|[着起]火|停电|地震|爆炸/;
const HAPPENING =
  /[了着过]|^一起|第一次|[给向跟对把被在到去来回]|发现|看见|遇|看得见|留下|得一|[坏掉碎醒死丢]$|出[现来]|起来|[说问喊答][^“]{0,6}“|^是|(?:其实|原来|竟然|居然|就)是/;
/** Matches events that need a "了" at the end, such as "和好". */
const DONE =
  /(?<![没不]|没有|笑)(?:认识|在一起|分手|和好|相认|重逢|团聚|结婚|离婚|复合|逃走|离开|死)$/;

/** Matches "的戏" in "追车的戏". */
const CALLED_SCENE = new RegExp(`^${KIND}|的${SCENE}(?=，|$)`);

/** Matches places by their last character, such as "审讯室". */
const ROOM = /^[^，了着过在去到]{2,5}[室馆厅院园局所楼站寺庙街巷]$/;

export function eventIn(wish: string, script: AppScript): string | undefined {
  // A wish that calls itself a scene is taken as a story even if no deed is recognized in it.
  return CALLED_SCENE.test(wish) ? storyIn(wish, script) : happeningIn(wish, script);
}

function happeningIn(wish: string, script: AppScript): string | undefined {
  const { event, deed, pair } = readEvent(wish, script);
  // Two characters are normally too few, but 停电 is an event by itself.
  const isShort = event.length < SHORTEST_EVENT && !isKnown(event);
  if (isShort || isOfText(event, script)) return undefined;
  // A bare room needs somebody in it: with 林夏 and 周屿 as the first two characters, 审讯室 becomes
  // 林夏和周屿来到审讯室。
  if (ROOM.test(event) && deed === event) return `${pair}来到${event}。`;
  const place = placeIn(event);
  const [, before] = (place && new RegExp(`^在?(.*)${place}[里上中]?$`).exec(event)) || [];
  // `before` is empty if the event is nothing but a place, and it may itself be a place, as when
  // one lies within another. Undefined means that the event goes on after the place.
  if (before === "" || (before && placeIn(before) === before))
    return `${pair}来到${event.replace(/^在/, "")}。`;
  if (TOGETHER.test(event)) return asSentence(pair + event);
  // `deed` is the event without names. 林夏剪头发 leaves 剪头发, which counts, but 林夏的妹妹 leaves 的妹妹, which
  // is no deed. A single remaining character isn't enough either.
  const isOfCast = deed !== event && !/^(?:的|[一两三几]?[个位]$|.?$)/.test(deed);
  return isOfCast || isSureDeed(event, script) ? asSentence(event) : undefined;
}

export function storyIn(wish: string, script: AppScript): string | undefined {
  const { event } = readEvent(wish, script);
  const isStory = event.length >= SHORTEST_STORY && !isOfText(event, script);
  // The stricter reading comes first, since it can add the missing people.
  return happeningIn(wish, script) ?? (isStory ? asSentence(event) : undefined);
}

function readEvent(wish: string, { characters }: AppScript) {
  const names = characters.flatMap(({ name }) => name || []);
  const pair = names.slice(0, 2).join("和");
  // With no names, an empty alternative would match everywhere and strip words from any wish; `$^`
  // prevents that.
  const anyName = names.map(literal).join("|") || "$^";
  // The steps build on each other. After the framing of 一段回忆，他们大学的时候 is gone, `REMEMBERED` makes
  // it 林夏和周屿回忆起大学的时候. If `THEM` ran before it, the pair would appear twice. `DONE` looks at the
  // end of the text and so follows the removal of closing words.
  const event = withoutMood(wish)
    .replace(NAMED_SCENE, "$1")
    .replace(AROUND, "")
    .replace(/^[个位名](?![人字])/, "一$&")
    .replace(new RegExp(`^一个(?=${anyName})`), "")
    .replace(/(?<!不)(?:应该|必须|最好)/g, "")
    .replace(new RegExp(`(${anyName})${INTENT}`, "g"), "$1")
    .replace(REMEMBERED, `${pair}回忆起$1`)
    .replace(THEM, pair)
    .replace(DONE, "$&了");
  return { event, pair, deed: names.reduce((rest, name) => rest.replaceAll(name, ""), event) };
}

/** Removes "要特别紧张" from "朝堂对质，要特别紧张". */
function withoutMood(wish: string): string {
  const clauses = wish.split("，");
  const events = clauses.filter((clause) => !moodBeside(clause));
  // A wish made of moods alone is kept whole, so that the event doesn't become empty.
  return events.length > 0 ? events.join("，") : wish;
}

export const moodOf = (wish: string) => wish.split("，").map(moodBeside).find(Boolean);

/**
 * A clause needs a sign of a wish, such as 要, 更 or a final 的, or must be the bare name of a mood.
 * Otherwise a mood word within an event would cost the event that clause.
 */
const moodBeside = (clause: string) =>
  /要|[点些更]|[的种面]$/.test(clause) || clause === moodIn(clause)?.name
    ? moodAlone(clause.replace(/^还是|特别|非常|超级?|很|[那这]种|吧$/g, ""))
    : undefined;

function isOfText(event: string, { characters }: AppScript): boolean {
  // Names and quoted speech are taken out first, so that a word inside them can't make the event
  // look like a remark about the text.
  const told = characters.reduce((rest, { name }) => rest.replaceAll(name || "某", "某"), event);
  return SAID_OF_TEXT.test(told.replace(/“[^”]*”/g, ""));
}

const isKnown = (text: string) => BY_ITSELF.test(text) || occasionIn(text) !== undefined;

const isHappening = (text: string) => isKnown(text) || HAPPENING.test(text);

/** Finds "要剪头发" in "林夏要剪头发". */
function deedIn(text: string, { characters }: AppScript): string | undefined {
  // A character's name at the start takes precedence over the general `DOER`. If nothing is
  // removed, nobody acts, and a rest that begins or ends with 的 describes somebody.
  const who = characters.find(({ name }) => name && text.startsWith(name))?.name ?? DOER;
  const deed = text.replace(who, "");
  return deed === text || /^的|的$/.test(deed) ? undefined : deed;
}

/** A wish of at least this many characters mostly tells an event. */
const LONG_STORY = 8;
const CHANGES =
  /去掉|调整|[放移挪搬提]到|合并|顺序|拆[开成分]|对调|提前|保留|缩短|压缩|精简|润色|优化|检查|修改|完善|统一|控制/;

export const isLong = (wish: string): boolean => wish.length >= LONG_STORY;

/** Whether somebody does something, as in "雨夜，林夏走了", but not in "晚上，下着雨". */
export const tellsDeed = (wish: string, script: AppScript): boolean =>
  wish.split("，").some((clause) => (deedIn(clause, script)?.length ?? 0) >= SHORTEST_DEED);

/**
 * Words about arranging or polishing, such as 合并 or 顺序, outweigh any deed. Apart from deeds, the
 * first clause alone can show that something happens.
 */
export const isSureDeed = (wish: string, script: AppScript): boolean =>
  !CHANGES.test(wish) && (tellsDeed(wish, script) || isHappening(wish.split("，")[0]!));
