import { LEAD } from "./peopleIn";
import { SURNAME } from "./surnames";

const START = "(?<=^|[，,。！!？?；;：:\\n]\\s*)";
const WHAT_FOLLOWS = "(?=我?(?:想|要|来|写|给|帮|整|搞|你))";

/** Spoken ways to ask for a story, and what replaces them. */
const SPOKEN: readonly (readonly [RegExp, string])[] = [
  // Adds commas to "女主 林小满 25岁 社恐".
  [/(?<=[\p{Script=Han}\d]) +(?=[\p{Script=Han}\d])/gu, "，"],
  // "女主：林小满，外卖骑手" becomes "女主叫林小满，外卖骑手".
  [
    new RegExp(`(${LEAD}|[男女]二|反派|配角)[：:，]\\s*(?=\\p{Script=Han}{2,4}[，,、；。])`, "gu"),
    "$1叫",
  ],
  // "女主林笙，男主陆时砚" becomes "女主叫林笙，男主叫陆时砚".
  [
    new RegExp(
      `(${LEAD})(?=(?:${SURNAME}|[小阿老大])(?![了来在到去说])\\p{Script=Han}{1,2}(?:[，,、；。]|$))`,
      "gu",
    ),
    "$1叫",
  ],
  // "男的姓赵，女的姓钱" becomes "男主姓赵，女主姓钱".
  [/([男女])的(?=姓\p{Script=Han}(?:[，,。]|$))/gu, "$1主"],
  // "女主姓秦" becomes "女主叫小秦", and "主角姓秦" becomes "主角叫老秦".
  [new RegExp(`(女主角?)姓(\\p{Script=Han})(?=[，,。]|$)`, "gu"), "$1叫小$2"],
  [new RegExp(`(${LEAD})姓(\\p{Script=Han})(?=[，,。]|$)`, "gu"), "$1叫老$2"],
  // "主角婆婆叫刘桂香" becomes "婆婆叫刘桂香".
  [/(?:主角|主人公)(?=\p{Script=Han}{2,4}叫)(?!名字)/gu, ""],
  // Removes "写" from "写保安和业主的女儿".
  [
    new RegExp(
      `${START}写(?!一?[个部篇段位写下]|[作字信给完出歌诗书好成得到在了的]|日记|关于|有关|[\\d两三四五六七八九十]+[集个]|(?:短|剧|故事))(?=\\p{Script=Han}{5})`,
      "u",
    ),
    "",
  ],
  // Removes words before the request: "姐妹" in "姐妹，来个……", "我是个高中生" in "我是个高中生，想写……".
  [new RegExp(`^(?:姐妹|兄弟|哥们?|宝子?|家人|老铁|朋友|大哥|亲爱的)们?[，,]${WHAT_FOLLOWS}`), ""],
  [
    new RegExp(
      `${START}我家?(?:[儿孙孩女][子女儿][^，]{1,8}|今年.{1,4}|是(?:一?[个名位])?.{2,8}|是?.{0,3}(?:新手|小白))[，,](?=我?(?:想|要|不太?会)写|[他她]?想看)`,
    ),
    "",
  ],
  [/(?<=[写讲看要])那种/g, ""],
  [/主题(?:是|为)?(?=关于)/g, ""],
  // Removes "安静一点的" from "写一个安静一点的家庭短剧".
  [
    /(?<=一?[个部篇])[^，。的]{1,4}一?[点些]儿?的(?=[^，。的]{0,4}(?:短剧|故事|剧本?|片)(?:[，。]|$))/g,
    "",
  ],
  // "有没有讲宠物的" becomes "写一个关于宠物的故事".
  [
    /有没有(?:那种)?(?:[讲写]|关于)([^，。]{1,10}?)的(?:故事|短剧)?(?=[，。？?吗]|$)/,
    "写一个关于$1的故事",
  ],
  // Removes "嗯就是那个" or "大概是说" at the beginning of a clause.
  [
    new RegExp(
      `${START}(?:[嗯呃哦]+|主要(?=[写讲])|那个(?=一?个)|就是(?:说|那个)?(?!.{0,3}$)|就(?=[写讲拍编])|大[概约致](?:就?是)?(?:说|讲)?的?(?=一?[个位群])|(?:说|讲)的是(?=一?[个位群对])|(?:我?希望|最好)(?=最后|结局|结尾))+`,
      "g",
    ),
    "",
  ],
  // Adds a comma before "然后" in "他失忆了然后他老婆……".
  [/(?<=[了的着事过])(?=(?:然后|后来|结果|最后)\p{Script=Han}{4})/gu, "，"],
];

export const plainRequest = (request: string): string =>
  SPOKEN.reduce((text, [words, instead]) => text.replace(words, instead), request.trim());
