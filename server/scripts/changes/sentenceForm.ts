import { NUMBER } from "../story/numbers";

/** Other ways to say the same. */
const SYNONYMS: Readonly<Record<string, string>> = {
  把: "[把将给让]?",
  改成: "(?:都|全部?|统一)?(?:改|换|变|写|设|替换)(?:成|为|到|在)",
  改名为: "(?:改名[为叫成]?|改叫|[改换起取]个名字，?叫)",
  删掉: "(?:删掉|删除|删了|删去|去掉|拿掉)",
  剧本: "(?:(?:这|整)[个部]|全)?(?:剧本?|短剧|故事)的?",
  标题: "(?:标题|片名|剧名|题目)",
  加: "(?:再|里)*(?:增加|添加|加入|安排|加|添|来|写)[上入]?",
  一个: "一?[个位名只条]",
  一场: "一?[场段]",
  一点: "(?:一?点儿?|一?些)",
  数: NUMBER,
};
const SYNONYM = new RegExp(Object.keys(SYNONYMS).join("|"), "g");

/**
 * Makes a pattern of a sentence such as "把{}改成{}", which must be all that is said. `{}` stands for a
 * name, `{…}` for anything, `{a|b}` for one of these words; what is in other brackets isn't kept.
 */
export function sentenceForm(sentence: string): RegExp {
  const pattern = sentence
    .replaceAll("(", "(?:")
    .replace(/\{(.*?)\}/g, "($1)")
    .replaceAll("(…)", "(.+?)")
    .replaceAll("()", "[“《]?([^“”《》，]{1,30}?)[”》]?")
    .replace(SYNONYM, (words) => SYNONYMS[words]!);
  return new RegExp(`^${pattern}$`);
}
