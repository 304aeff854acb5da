import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { clausesOf, withClauses } from "./clausesOf";
import { episodeRequestIn } from "./episodeRequest";
import { EPISODES } from "./episodesInText";
import { isQuestion } from "./isQuestion";

/** What is said without ordering anything. Where a sentence does several of these, the first is answered. */
const TALKS = ["question", "wait", "thanks", "praise", "greeting"] as const;
export type Talk = (typeof TALKS)[number];
const COURTESIES = new Set<Talk | undefined>(["thanks", "praise", "greeting"]);

const anyOf = (...words: string[]) => new RegExp(words.join("|"), "giu");

const NOT = "(?:别|不要|不用|不必|不需要|甭|先不|(?:^\\s*|还是|就|算了)不)";
const LATER = "(?:晚点|回头|回来|改天|明天|以后|待会儿?|等会儿?|一会儿?)";
const TO_THE_END = String.raw`(?=[好的了滴嘞吧啊呀哦呢嘛啦哈\s\p{P}\p{Extended_Pictographic}]*$)`;

/** The words that each is known by. */
const SIGNS: readonly (readonly [Talk, RegExp])[] = [
  // "周屿受伤怎么样" proposes something.
  ["question", /(?:怎么样|如何)$/g],
  [
    "wait",
    anyOf(
      `${NOT}再?(?:急着|忙着)?(?:重写|重新写|改动?|动|碰|删|换|弄|管)`,
      // "别写死他" and "不要写旁白" say how to write.
      `${NOT}再?(?:急着|忙着)?(?:写|加|做|来|生成|创作|细化)(?:剧本|大纲|故事)?${TO_THE_END}`,
      // "不要唐豆了" has a name left out.
      `^${NOT}[好的了吧啊呀哦啦]*$`,
      `${LATER}再(?:写|改|说|看|弄|来|决定)`,
      "等(?:一?等|一?下|一?会儿?|我)|稍等|慢着|且慢|暂停|停(?:一?下来?)?(?=了?$)|打住|[不别]着?急",
      "算了|没事|取消|先?[放空留](?:着|一放)|到(?:这里|这儿|此为止)|(?:继续)?保持(?:原样|不变|现状)?",
      "^\\s*[让等]?我(?:再|先|得|还没)+(?:想|看|考虑|说|去|忙|决定)(?!要|让|把).*$",
      "(?:^|让?我们?|咱们?)[还再先得要来去]*(?:想|看|考虑|琢磨|商量|讨论|聊)(?:一?[想看聊]|一下|考虑|琢磨|商量|讨论|清楚)|(?:^|\\s)再说",
    ),
  ],
  ["thanks", anyOf("谢+(?:老师|大家)?|感谢|多谢|辛苦|麻烦[你您]?了|thank(?:s| you)|thx")],
  [
    "greeting",
    anyOf(
      `^(?:[你您]好|哈[喽啰]|嗨|hi|hello|hey|早安?|晚安|[早晚]上好|[上中下]午好|再见|拜拜|bye|[你您]?在吗)${TO_THE_END}`,
    ),
  ],
  [
    "praise",
    anyOf(
      `(?:不错|好|棒|赞|精彩|完美|满意|给力|惊艳)${TO_THE_END}`,
      // "写得有趣" may ask for it.
      `(?:[很真挺太蛮超好]|非常|特别)(?:好[看笑听玩]|感人|有意思|有趣|逗|可爱|期待)${TO_THE_END}`,
      `加油${TO_THE_END}`,
      `(?:可以|行|ok|对|没(?:什么|有)?(?:问题|意见)|知道了?|明白了?|收到|了解|[嗯哦哈嘿]+)${TO_THE_END}`,
      "(?:^|[你您])[真太好]*(?:厉害|优秀|聪明|牛)",
      "(?:^|我|就)[很真挺蛮也太超好都]*(?:喜欢|爱看)|笑死(?:我|人)?",
      "[就先]+按?这样|^6{3,}$|\\p{Extended_Pictographic}",
    ),
  ],
];

/** What may stand around them. A clause with any other word may be an order. */
const AROUND = anyOf(
  "进度|关系|故事|剧本?|大纲|剧情|情节|结局|结尾|开头|标题|片名|名字|角色|人物|主角|[男女]主|台词|对白|旁白|场景|内容",
  "[写改编]得|觉得|感觉|告诉|让我|非常|特别|十分|相当|这样|已经|现在|暂时|今天|明天|回头|一下",
  "[我你您咱他她它们这那个几部集先再就都也还真很挺太超蛮更是有里的了啊呀吧哦呢嘛啦嗯哈滴嘞]|[\\p{P}\\s~]",
);

/** What a sentence is that plainly orders nothing. Gives nothing for any other. */
export function readTalk(text: string, script: ScriptModel): Talk | undefined {
  const talks = clausesOf(text).map((clause) => talkIn(clause, script));
  return talks.includes(undefined) ? undefined : TALKS.find((talk) => talks.includes(talk));
}

/** An order without the thanks and the praise that come with it. The idea for a new script stays whole. */
export function withoutCourtesy(text: string, script: ScriptModel): string {
  if (script.episodes.length === 0) return text;
  const clauses = clausesOf(text);
  const said = clauses.filter((clause) => COURTESIES.has(talkIn(clause, script)));
  const orders = clauses.filter((clause) => !said.includes(clause));
  // "第一集不错，结尾再温暖一点" may be about the first one, "第一集不错，继续" isn't.
  const isPlaced = orders.some((clause) => namesEpisode(clause) || episodeRequestIn(clause));
  const idle = said.filter((clause) => isPlaced || !namesEpisode(clause));
  return withClauses(
    text,
    idle.map((clause) => [clause, ""]),
  );
}

const namesEpisode = (clause: string) => clause.match(EPISODES) !== null;

function talkIn(clause: string, script: ScriptModel): Talk | undefined {
  const names = [script.title, ...script.characters.map(({ name }) => name)].filter(Boolean);
  let rest = names.reduce((left, name) => left.replaceAll(name, " "), clause);
  rest = rest.replace(EPISODES, " ");
  const talks = SIGNS.flatMap(([talk, signs]) => {
    const former = rest;
    rest = rest.replace(signs, " ");
    return rest === former ? [] : talk;
  });
  if (talks.length > 0 && rest.replace(AROUND, "") === "") return talks[0];
  return isQuestion(clause, script) ? "question" : undefined;
}
