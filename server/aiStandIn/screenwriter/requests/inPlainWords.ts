export const UNQUOTED = "(?![^“《]*[”》])";
export const EPISODE = "(?:第[^，。第]{1,3}[集话]|最后一集)";
const EDGE = "(?:的?(?:开头|中间|结尾|最后))";

type Rewording = readonly [said: RegExp, meant: string];

const WRITTEN: readonly Rewording[] = [
  // Splits a numbered list: "1. 把标题改成《海》 2. ……".
  [/(?<=^|[\s，,；;。])\d{1,2}[.、)）]\s*/g, "\n"],
  [/["「『]([^"「」『』]*)["」』]/g, "“$1”"],
  // Quotes the spoken words after a colon: "让林夏多说一句：别走。"
  [/^([^：:]*(?:说|台词|旁白|[一两]句))[：:]([^“”：:]+)$/, "$1“$2”"],
  // "加一位新人物：方老师" becomes "加一位方老师", and "结尾我想换一下：林夏离开了" becomes "结尾改成林夏离开了".
  [/(?<=[加添]一[个位名])新?(?:人物|角色)[：:]/, ""],
  [/(?<=结局|结尾)我?[想要还]+换(?:一?[个种下]|换)吧?[，：]/, "改成"],
  // Moves the episode to the front: "他们一起去看电影，放在第四集吧".
  [
    new RegExp(
      `^((?:(?!${EPISODE})[^。]){4,40}?)[，\\s]*(?:[放加写]|安排)[在到进](${EPISODE}${EDGE}?)里?吧?[。！]?$`,
    ),
    "$2加一场戏，$1",
  ],
];

const SPACE = "[ \u3000]+";
const UNDIVIDED: readonly Rewording[] = [
  // Some spaces become commas, but not those in "把 林夏 改名为 苏晴".
  [
    new RegExp(
      `(?<=[\\p{Script=Han}\\d]{3})(?<![把将让给叫成为名和跟与])${SPACE}(?!的|[改换变][成名为到])(?=[\\p{Script=Han}\\d]{2}|叫《)${UNQUOTED}`,
      "gu",
    ),
    "，",
  ],
  [new RegExp(`(?<![a-z])${SPACE}${UNQUOTED}`, "gi"), ""],
  [
    new RegExp(
      `(?<=.)(?=(?:然后|并且|同时|顺便)(?:[^，]*[改换删加]|第.{1,3}[集话]))${UNQUOTED}`,
      "g",
    ),
    "，",
  ],
  // Adds commas to "第2集太长了砍一半", "唐豆的台词少一点他话太多" and "加一个妹妹叫林秋在镇上当绣娘".
  [
    new RegExp(
      `(太[^，]{1,4}了|不好[看听]?)(?=[删去重换改砍加缩给把让]|直接|干脆|应该|能不能)${UNQUOTED}`,
      "g",
    ),
    "$1，",
  ],
  [
    /(?<=[^，。“《]{4}(?:一点儿?|一些|比较好|就[行好]了?|吧))(?=(?:[他她它我你这叫]|性格|不然|因为|反正)[^，。”》]{3})/g,
    "，",
  ],
  [
    /((?:加|有|添)[^，。“]{0,6}[个位名只条][^，。“]{1,8}?)(叫[^，。“在是当今做跟和他她它性特很]{2,3})(?=[在是当今做跟和他她它性特很])/,
    "$1，$2，",
  ],
];

const REWORDINGS = [...WRITTEN, ...UNDIVIDED];

export const inPlainWords = (text: string): string =>
  REWORDINGS.reduce((said, [words, meant]) => said.replace(words, meant), text);
