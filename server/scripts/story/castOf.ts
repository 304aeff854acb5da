/*
 * Casts a story's four fixed parts from lists of names and natures. For each part the dice pick a
 * name that suits the age of the world, then a nature, which gives the description and the tags. A
 * name from the request replaces the one that was drawn.
 */
import type { Dice } from "../../media/Dice";
import type { World } from "./worlds";

export interface Player {
  readonly name: string;
  readonly role: string;
  readonly description: string;
  readonly tags: readonly string[];
}

/**
 * What one part can draw from. Each list needs at least one entry to pick from, and an entry of
 * `natures` keeps its description first, since `castOf` takes all that follows it as tags.
 */
interface Part {
  readonly role: string;
  readonly names: readonly string[];
  readonly ancientNames: readonly string[];
  readonly natures: readonly (readonly [description: string, ...tags: string[]])[];
}

/** In the order of the letters by which the plot calls them: A, B, C, D. */
const PARTS: readonly Part[] = [
  {
    role: "主角",
    names: ["林夏", "许知远", "宋词", "江晚"],
    ancientNames: ["沈青禾", "陆昭", "顾长安"],
    natures: [
      ["嘴硬心软，习惯把心事折进口袋。说好不管闲事，每次都第一个出门。", "嘴硬心软", "行动派"],
      ["看起来什么都不在乎，其实谁说过的话都记得。", "外冷内热", "过目不忘"],
    ],
  },
  {
    role: "搭档",
    names: ["周屿", "程野", "温言", "沈星河"],
    ancientNames: ["裴砚", "谢云归", "楚遥"],
    natures: [
      ["来历不明，话说一半留一半。从不解释，却总在最需要的时候出现。", "神秘", "冷静"],
      ["笑起来没有防备，转身时却总要回头确认一眼。", "温和", "有秘密"],
    ],
  },
  {
    role: "反派",
    names: ["秦墨", "罗承", "方既白"],
    ancientNames: ["萧策", "韩渡", "魏无咎"],
    natures: [
      ["彬彬有礼，从不大声说话。想要的东西，从来不说第二遍。", "优雅", "执着"],
      ["输过一次，从此再也不肯输。没有人记得他以前也爱笑。", "好胜", "孤独"],
    ],
  },
  {
    role: "朋友",
    names: ["唐豆", "阿满", "小鱼"],
    ancientNames: ["阿福", "小满", "豆蔻"],
    natures: [
      ["嘴里总有吃的，手里总有麻烦。胆子很小，却从没有丢下过谁。", "吃货", "讲义气"],
      ["消息最灵通的人，也是最藏不住话的人，除了那一件事。", "话多", "可靠"],
    ],
  },
];

/** Casts the four parts. Names that the request gives go to the first of them. */
export function castOf(world: World, dice: Dice, wishedNames: readonly string[]): Player[] {
  return PARTS.map(({ role, names, ancientNames, natures }, index) => {
    // The name is drawn even where a wished one replaces it. So each part takes two picks, and a
    // wished name does not change how many come before the later parts.
    const name = dice.pick(world.isAncient ? ancientNames : names);
    const [description, ...tags] = dice.pick(natures);
    return { name: wishedNames[index] ?? name, role, description, tags };
  });
}
