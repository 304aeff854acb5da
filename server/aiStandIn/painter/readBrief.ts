/*
 * Turns a free-text Chinese prompt into a `Brief` that a painter can follow. Ordered tables pair
 * patterns with meanings; for a single answer the first matching row wins, whereas figures collect
 * every match. People are counted first, then things are found, then the place is settled, because
 * the place may have to be guessed from the figures and in turn rules some of them out. What the
 * words leave open is rolled with the dice or gets a default.
 */
import type { Dice } from "../../media/Dice";
import { figureOf, type FigureKind } from "./figures/catalogue";
import type { Season } from "./land";
import type { Hour, Weather } from "./light";
import type { Brief, PlaceName } from "./Brief";
import type { StyleName } from "./styles";

type Words<T> = readonly (readonly [words: RegExp, meaning: T])[];

const HOURS: Words<Hour> = [
  [
    /夜|星空|月光|月色|月夜|月亮|圆月|凌晨|霓虹|赛博|天灯|灯笼|元宵|中秋|萤火|烟花|银河|宇宙|末班|深巷/,
    "night",
  ],
  [/黄昏|傍晚|夕阳|日落|晚霞|落日|暮|余晖/, "dusk"],
  [/清晨|早晨|日出|晨|黎明|朝霞|破晓/, "dawn"],
  [/夏日|逆光|校园|明亮|夏天|白天|正午|中午|午后|下午|晴|阳光|日光|蓝天/, "day"],
];

/**
 * Rain skips 雨衣 and 雨伞, since a raincoat or umbrella alone doesn't mean that it is raining.
 */
const WEATHERS: Words<Weather> = [
  [/雪/, "snow"],
  [/雨(?!衣|伞)|雷/, "rain"],
  [/雾|烟雨|朦胧/, "fog"],
];

const SEASONS: Words<Season> = [
  [/樱(?!桃)|桃[花树林]/, "blossom"],
  [/雪|冬|寒|圣诞|冰/, "winter"],
  [/秋|枫|银杏|落叶|丰收|中秋/, "autumn"],
  [/春|花瓣|嫩/, "spring"],
  [/夏|荷|蝉|萤火/, "summer"],
];

/**
 * Order matters, with telling words before vague ones: 江南 must reach "canal" before 江 can mean
 * "lake", and 雪山 finds 山 before the bare 雪 in the last row.
 */
const PLACES: Words<PlaceName> = [
  [/海底|深海|水下|珊瑚|锦鲤|金鱼/, "undersea"],
  [/宇宙|太空|星球|银河|星际|月球|星河/, "space"],
  [/竹/, "bamboo"],
  [/森林|树林|林间|密林|丛林|蘑菇|精灵/, "forest"],
  [/江南|水乡|古镇|石桥|乌篷|渡口|小桥|长街|城楼|老街|白墙|小院|别院|城南/, "canal"],
  [/沙漠|沙丘|戈壁|敦煌|骆驼/, "desert"],
  [/云海|云端|云上|热气球|天空之/, "clouds"],
  [/天台|楼顶|屋顶|天际线|塔顶|阳台/, "skyline"],
  [
    /房间|室内|卧室|客厅|书房|窗边|窗前|窗台|咖啡[馆店厅]|书店|教室|公寓|宿舍|食堂|餐厅|办公|酒肆|茶馆|茶楼|茶棚|面馆|阁楼|堂屋|影院|仓库|厂房|医院|病房|出租屋|花店|家里|家中|铺|实验室|厨房/,
    "room",
  ],
  [/城市|都市|街|霓虹|赛博|巷|高楼|路口|大排档|夜市|地铁|公交|上海|北京/, "street"],
  [/海|港|沙滩|岛|灯塔|码头/, "sea"],
  [/湖|江(?!南)|河|溪|瀑布|荷/, "lake"],
  [
    /大道|樱(?!桃)|桃[花树林]|银杏|枫|草原|花田|花海|田|麦|草地|薰衣草|油菜|向日葵|郁金香|牧场|野餐|原野|春天|公园|操场|村/,
    "meadow",
  ],
  [/山|峰|悬崖|庙/, "lake"],
  [/档案|派出所|警局|楼上|楼下|楼梯|走廊|大厅|会议|酒店|酒吧|屋里|屋内|室(?!外)/, "room"],
  [/楼|门口|车站|小区|广场|停车场|胡同/, "street"],
  // These words come last, since they say little about the place.
  [/人像|肖像|头像|写真|证件|静物|纯色|棚拍|产品|微距|木桌|瓷/, "backdrop"],
  [/莲|梅|雪|古风|仙|水墨/, "lake"],
];

/**
 * The order here is also the order of the figures, so it decides which ones survive the limit in
 * `readBrief` and which one `placeFor` looks at first. Lookbehinds separate overlapping words: 熊猫
 * gives a panda and no cat.
 */
const FIGURES: Words<FigureKind> = [
  [/(?<!熊)猫|喵/, "cat"],
  [/狗|犬|柴/, "dog"],
  [/狐/, "fox"],
  [/锦鲤|金鱼|(?<!鲸|钓|捕)鱼(?!船|港|缸)/, "fish"],
  [/机器人/, "robot"],
  [/雪人/, "snowman"],
  [/风车/, "windmill"],
  [/蛋糕|生日|甜点/, "cake"],
  [/面条|拉面|汤面|热腾腾|美食|火锅|饭/, "noodles"],
  [/兔/, "rabbit"],
  [/熊猫/, "panda"],
  [/鹤/, "crane"],
  [/鹿/, "deer"],
  [/鲸|大鱼/, "whale"],
  [/鸟|雀|燕/, "bird"],
  [/热气球/, "balloon"],
  [/火车|列车|高铁/, "train"],
  [/公交|汽车|巴士|轿车/, "bus"],
  [/灯塔/, "lighthouse"],
  [/(?<!灯|水)塔(?!顶)|寺/, "pagoda"],
  [/城楼|亭|庙|宫|古建|楼阁|茶楼|祠|神社/, "temple"],
  [/小店|商店|书店|面馆|花店|店铺|便利店|早餐铺|小铺/, "shop"],
  [/房子|小屋|木屋|家园|别墅|村庄|农舍/, "house"],
  [/帆/, "sailBoat"],
  [/(?<!帆)船|[扁轻小孤泛]舟|渡口|摆渡/, "riverBoat"],
  [/花瓶|鲜花|花束|郁金香|玫瑰|静物/, "vase"],
  [/茶|咖啡|杯/, "teapot"],
];

/**
 * Kept as source text because `several` and `PEOPLE` embed it in larger patterns.
 */
const PERSON =
  /(?<!机器|雪)人(?!间|工|物)|将军|侦探|警察|王爷|皇|掌柜|司机|店主|医女|编辑|女|男|孩|少年|姑娘|公主|剑客|侠|书生|老师|医生|爸|妈|爷|奶奶|外婆|先生|小姐|旅行者|宇航员|同学|朋友|母|父/
    .source;
/**
 * Allows up to two characters between the number and the person, as in 三个小女孩. Excluding 月 stops
 * 三个月后 from counting people, and excluding punctuation keeps the match inside one phrase.
 */
const several = (words: string) => `(?:${words})[^，。月和]{0,2}(?:${PERSON})`;

/**
 * Larger groups come before smaller ones, because a phrase for two or three people also contains a
 * word for one. Zero comes first, so that 没有人物 wins over any person named later.
 */
const PEOPLE: Words<number> = [
  [/没有人物|无人|空镜/, 0],
  [
    new RegExp(
      `家人|全家|家[三四五]口|人群|(?<![他她它你我咱])们|${several("[三四五六七八九十几][个位名]|一群")}`,
    ),
    3,
  ],
  [
    new RegExp(
      `情侣|夫妻|恋人|两人|母女|父子|母子|姐妹|兄弟|(?<!小)朋友|同桌|${several("[两俩][个位名]")}|(?:${PERSON})${several("[和与跟带陪]")}`,
    ),
    2,
  ],
  [new RegExp(`${PERSON}|她|他|背影|肖像|写真|头像|伞|主角|面孔`), 1],
];

const STYLES: Words<StyleName> = [
  [/水墨|国画|写意/, "ink"],
  [/油画|梵高|印象派|厚涂/, "oil"],
  [/水彩|绘本/, "watercolour"],
  [/赛博|霓虹|蒸汽波/, "cyber"],
  [/胶片|复古|港风|老照片|怀旧/, "film"],
  [/动漫|动画|二次元|日漫|漫画|卡通/, "anime"],
  [/黑白|单色/, "mono"],
  [/素描|铅笔|线稿/, "sketch"],
  [/像素/, "pixel"],
];

const CLOSENESS: Words<number> = [
  [/特写|大头/, 4.4],
  [/近景|肖像|人像|头像|写真|证件|自拍/, 3.5],
  [/中景|半身/, 2.1],
  [/全景/, 0.85],
  [/远景|空镜|辽阔|渺小/, 0.6],
];

const WIDE: readonly PlaceName[] = [
  "lake",
  "sea",
  "meadow",
  "desert",
  "clouds",
  "forest",
  "bamboo",
];

export function readBrief(words: string, dice: Dice, isWithPerson = false): Brief {
  const count = meaningOf(PEOPLE, words);
  // A count of 0 is an answer and passes `??`; only a prompt that says nothing about people falls
  // back to `isWithPerson`.
  const people = Array.from({ length: count ?? Number(isWithPerson) }, (): FigureKind => "person");
  const things = FIGURES.filter(([named]) => named.test(words)).map(([, kind]) => kind);
  // The dice roll only if no place is named, so adding a place word also shifts the later rolls.
  const place = meaningOf(PLACES, words) ?? placeFor([...things, ...people], dice);
  const present = things.filter((kind) => fits(kind, place));
  // At least one thing stays however many people there are: no people leave room for three things,
  // two people for one, and three people still for one.
  const figures = [...present.slice(0, Math.max(1, 3 - people.length)), ...people];
  // Adds a small person to some wide views.
  const isAdded = figures.length === 0 && count !== 0 && WIDE.includes(place) && dice.chance(0.6);
  // Repeated entries add weight: summer holds two of the four slots. The hours below work the same
  // way.
  const season = meaningOf(SEASONS, words) ?? dice.pick(["spring", "summer", "summer", "autumn"]);
  return {
    words,
    place,
    figures: isAdded ? ["person"] : figures,
    season,
    hour:
      meaningOf(HOURS, words) ??
      dice.pick(["dawn", "dawn", "day", "day", "day", "day", "dusk", "dusk", "dusk", "night"]),
    weather: meaningOf(WEATHERS, words) ?? "clear",
    style: styleIn(words),
    closeness: isAdded ? 0.55 : (meaningOf(CLOSENESS, words) ?? 1),
  };
}

export const styleIn = (words: string): StyleName | undefined => meaningOf(STYLES, words);

/**
 * Drops buildings indoors and under water: 书店 names both a shop and a room, and the shop must not
 * be built inside that room.
 */
const fits = (kind: FigureKind, place: PlaceName): boolean =>
  !(figureOf(kind).isBuilding && (place === "room" || place === "undersea"));

/**
 * Guesses a place from the figures, with things listed before people. Small things alone get a
 * plain backdrop, but a small thing with a person gets a room.
 */
function placeFor(figures: readonly FigureKind[], dice: Dice): PlaceName {
  const [first] = figures;
  if (first === "sailBoat" || first === "lighthouse") return "sea";
  if (first === "whale") return dice.pick(["clouds", "undersea", "sea"]);
  if (first === "riverBoat") return dice.pick(["lake", "canal"]);
  if (first === "balloon" || first === "train") return dice.pick(["clouds", "meadow"]);
  if (first === "bus" || first === "shop") return "street";
  if (figures.some(isSmall)) return figures.every(isSmall) ? "backdrop" : "room";
  if (first === "cat" || first === "dog")
    return dice.pick(["meadow", "room", "lake", "canal", "sea"]);
  return dice.pick(["lake", "meadow", "sea", "forest", "canal"]);
}

const isSmall = (kind: FigureKind) => figureOf(kind).isSmall ?? false;

/**
 * The patterns have no `g` flag, so `test` keeps no position between calls and the tables can be
 * shared.
 */
const meaningOf = <T>(table: Words<T>, words: string): T | undefined =>
  table.find(([named]) => named.test(words))?.[1];
