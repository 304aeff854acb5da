import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { clausesOf } from "./clausesOf";
import { EPISODES } from "./episodesInText";

/** What is said without ordering anything. Where a sentence does several of these, the first is answered. */
const TALKS = ["question", "wait", "thanks", "praise", "greeting"] as const;
export type Talk = (typeof TALKS)[number];
const COURTESIES = new Set<Talk | undefined>(["thanks", "praise", "greeting"]);

const END = String.raw`(?=[好的了滴嘞吧啊呀哦呢嘛啦哈\s]*$)`;
const MAKE = "写|加|做|来|生成|创作|细化";
const TOUCH = "重写|重新写|改|动|碰|删|换|弄|管";

/** With each the words that it is known by. A sentence that holds anything else may be an order. */
const WORDS: readonly (readonly [Exclude<Talk, "question">, RegExp])[] = [
  [
    "wait",
    new RegExp(
      [
        // "别写死他" and "不要写旁白" say how to write.
        `(?:别|不要|不用|不必|不需要|甭|先不|^不)再?(?:急着|忙着)?(?:(?:${TOUCH})|(?:${MAKE})(?=(?:剧本|大纲|故事)?[了吧啊呀哦呢\\s]*$))`,
        "等(?:一?等|一?下|一?会儿?|我)|稍等|慢着|且慢|暂停|停(?:一?下)?(?=了?$)|打住|算了|没事|取消|[不别]急|先?放(?:着|一放)|^(?:不要|不用|不必|不需要)(?=[了啦吧\\s]*$)",
        "(?:晚点|回头|改天|明天|以后|待会儿?|等会儿?|一会儿?)再(?:写|改|说|看|弄|来|决定)",
        "^[让等]?我(?:再|先|得|还没)+(?:想|看|考虑|说|去|忙|决定)(?!要|让|把).*$",
        "(?:想|看|考虑|琢磨|商量)(?:一?[想看]|一下|考虑|琢磨|商量|清楚)|考虑|再说",
      ].join("|"),
      "g",
    ),
  ],
  ["thanks", /谢+|感谢|多谢|辛苦|麻烦[你您]?了|thank(?:s| you)|thx/gi],
  [
    "greeting",
    /^(?:[你您]好|哈[喽啰]|嗨|hi|hello|hey|早|早安|晚安|[早晚]上好|[上中下]午好|再见|拜拜|bye|[你您]?在吗)(?=[啊呀哦\s]*$)/gi,
  ],
  [
    "praise",
    new RegExp(
      [
        `(?:不错|好[看笑听玩]|好|棒|赞|精彩|感人|完美|满意|给力|有意思|有趣|惊艳|可以|行|ok|对|没(?:什么|有)?(?:问题|意见)|(?:知道|明白|收到|了解)了?|[嗯哦哈嘿]+)${END}`,
        "(?:^|[你您])[真太好]*(?:厉害|优秀|聪明|牛)",
        "(?:^|我|就)[很真也太超好都]*(?:喜欢|爱看)",
        "就(?:先|按)?这样|^6{3,}$|\\p{Extended_Pictographic}",
      ].join("|"),
      "giu",
    ),
  ],
];

/** What may stand around them. */
const AROUND =
  /故事|剧本?|大纲|剧情|情节|结局|结尾|开头|标题|片名|名字|角色|人物|主角|[男女]主|台词|对白|旁白|场景|内容|[写改编]得|这样|让我|告诉|非常|特别|十分|相当|觉得|感觉|已经|现在|暂时|今天|明天|回头|一下|[我你您咱他她它们这那个部集先再就都也还真很挺太超蛮更是有里的了啊呀吧哦呢嘛啦嗯哈滴嘞\p{P}\s~]/gu;

/** "写完了吗", "第2集写好了" */
const IS_DONE = /[了过](?:吗|么|没有?)$|[写改做][完好]了$/;
const ASKING_LEAVE = /[把帮]|给我|可以|能/;

const ASKS =
  /[吗么]$|没有?$|几[集个场幕句]|多少|多[久长大]|什么|啥|谁|哪|怎么|怎样|如何|为何|(.)不\1|有没有/;
/** "讲什么都行" asks nothing. */
const ANY = /(?:什么|啥|谁|哪|怎么)[^都也]{0,4}[都也]/;

/** A question with these is a polite order, or tells of something new. */
const WISHES =
  /[把让帮请]|给我|希望|想要|应该|^[讲演](?![的了到什])|[更太]|一[点些]|(?<![几有重特优缺])点|(?<![哪这那有])些|一[个位只名场部段]|吧$|(?:好|行|可以)(?:吗|么|不)|(?<!没|未|在|还没有|怎么|怎样|如何)(?:[写改加删换补减去]|生成|细化)(?![了完好过得的]|什么|到[第哪]|几集|谁|哪)/;

/** What a sentence is that plainly orders nothing. Gives nothing for any other. */
export function readTalk(text: string, script: ScriptModel): Talk | undefined {
  const talks = clausesOf(text).map((clause) => talkIn(clause, script));
  return talks.includes(undefined) ? undefined : TALKS.find((talk) => talks.includes(talk));
}

/** An order without the thanks and the praise that come with it. */
export const withoutCourtesy = (text: string, script: ScriptModel): string =>
  clausesOf(text)
    .filter((clause) => COURTESIES.has(talkIn(clause, script)))
    .reduce((left, clause) => left.replace(clause, ""), text);

function talkIn(clause: string, script: ScriptModel): Talk | undefined {
  const names = [script.title, ...script.characters.map(({ name }) => name)].filter(Boolean);
  let rest = names.reduce((left, name) => left.replaceAll(name, " "), clause);
  rest = rest.replace(EPISODES, " ");
  const found = WORDS.filter(([, words]) => {
    const former = rest;
    rest = rest.replace(words, " ");
    return rest !== former;
  });
  if (found[0] && rest.replace(AROUND, "") === "") return found[0][0];
  return isQuestion(clause, script) ? "question" : undefined;
}

function isQuestion(clause: string, { episodes }: ScriptModel): boolean {
  // Before there is a script, "谁偷了月亮" is an idea for one.
  if (episodes.length === 0) return /^[你您]/.test(clause) && ASKS.test(clause);
  if (IS_DONE.test(clause) && !ASKING_LEAVE.test(clause)) return true;
  return ASKS.test(clause) && !ANY.test(clause) && !WISHES.test(clause);
}
