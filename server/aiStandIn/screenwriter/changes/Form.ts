import { NUMBER } from "../../../readNumber";
import type { AppScript } from "./AppScript";
import type { Instruction } from "./Instruction";

/** Returns the changed script. After `undefined`, the next forms are tried. */
export type Change = (instruction: Instruction, ...words: string[]) => AppScript | undefined;

/** `patternFor` explains the braces in a sentence such as "把{}改成{}". */
export type Form = readonly [
  sentence: string,
  change: Change,
  example: string,
  ...others: readonly string[],
];

/** Words that can't be a new name, such as "更好听的" or "钟声然后林夏改名林雨". */
const DESCRIBED =
  "[^“《》”，]*(?:然后|同时|顺便|另外|[改换][名成为到])|" +
  "(?:更|别的|其他|另|什么|哪|新的|原[来先样]|好一?点|有)|[^“《》”，]*(?:的|一点儿?|一些|什么|名字|标题|句话?|个字|[中英]文)$";

/** Patterns for words in the sentence of a `Form`, so that "改成" also matches "换成". */
const SYNONYMS: Readonly<Record<string, string>> = {
  把: "[把将给让]?",
  改成: "(?:(?:都|全部?|统一|重新)?(?:改|换|变|写|设|替换|调整?|弄|搞|转|定)(?:成|为|到|在|回(?![来去家]))|→)[：:]?",
  改名为: "(?:改名[为叫成]?|改叫|[改换起取]个名字?，?叫)",
  删掉: "(?:删掉|删除|删了|删去|去掉|拿掉|砍掉|剪掉|减掉|我?不想要|不要有?|别(?![人的墅])再?)",
  剧本: "(?:(?:这|整)[个部]|全)?(?:剧本?|短剧|故事|文)(?:[里中]面?)?的?",
  标题: "(?:标题|片名|剧名|题目)",
  加: "(?:再|里|多|新|可以)*(?:新?增加?|添加|加入|插入?|安排|加|添|来|写|补)[上入]?",
  让: "(?:(?:让|安排|要有|要(?!是)|有(?!一?[个位]?人)|讲述?(?!了)的?是?|写(?![得了完好])|说的是|内容是)+)",
  一个: "一?[个位名只条]",
  // "加一场戏楼里的争吵" is about a "戏楼", and not about a "戏".
  一场戏: "(?:一?[场段幕]|一?个场景|[一几]场)(?:戏(?![楼台班票院服园]))?",
  一场: "(?:一?[场段幕]|[一几]场)",
  一点: "(?:一?点儿?|一?些)",
  更: "(?:都|应该|稍微|再|更|要|变得?|[改写弄]得|写得?|加|改(?=[长短详细得]))*",
  另取: "(?:再|重新)?(?:换|改|起|取|想)",
  当时: "(?:(?:[把在给]|[换改写]一?个)?(?:故事|全剧)?的?(?:中间|结尾|大?结局|最后|最终|末尾|一?开头|开场|一?开始|开篇|[之以]?[前后]面|结束的?时候?|[之以][前后])[处时]?的?，?就?)?",
  数: NUMBER,
};
const SYNONYM = new RegExp(Object.keys(SYNONYMS).join("|"), "g");

/**
 * `{}` captures a few words, `{新}` words that can be a new name, `{…}` any words and `{a|b}` one of these
 * words.
 */
export function patternFor(sentence: string): RegExp {
  const pattern = sentence
    .replace(/\((?!\?)/g, "(?:")
    .replace(/\{(?!\d)(.*?)\}/g, "($1)")
    .replace(SYNONYM, (words) => SYNONYMS[words]!)
    .replaceAll("(…)", "(.+?)")
    .replaceAll("(新)", `(?!${DESCRIBED})()`)
    .replaceAll("()", "[“《]?([^“”《》，]{1,30}?)[”》]?");
  return new RegExp(`^${pattern}$`);
}
