import { NUMBER, readNumber } from "./numbers";
import { type Tale, TALES } from "./tales";

export interface Wish {
  readonly tale: Tale;
  /** The person's own idea, if there is one. */
  readonly idea: string | undefined;
  readonly title: string | undefined;
  readonly episodeCount: number;
  /** The hero's name first; an empty one is left to the writer. */
  readonly names: readonly string[];
}

const USUAL_EPISODES = 6;

/** In one outline: the tales have no more turns to tell. */
export const MOST_EPISODES = 24;
const SHORTEST_IDEA = 4;
const LONGEST_IDEA = 300;

const KIND_WORDS = /风格|题材|类型?|主题|故事|短?剧|片|的|[现古]代/g;

const COUNT = new RegExp(`(${NUMBER})\\s*集`);
const TITLE = /《([^》]{1,30})》/;
const NAMED =
  /(?:女主|男主|主角|主人公|女孩|男孩)角?(?:的名字)?(?:叫做?|名叫|是叫)([\p{Script=Han}]{2,4}?)(?=[，。、；！？,.;!?\s和与是在的]|$)/gu;
/** "林夏和周屿在成都开了一家面馆": a surname and one or two more, where a name would stand. */
const MENTIONED =
  /(?:^|[，。；！？\s和与跟叫医生员师手警长匠])(?!王[爷妃子府朝]|许多|曾经|夏[天日季]|[唐宋秦]朝|叶子|余生|李子|苏州|陆地|林业|张扬|周[末围年]|沈阳|杜绝|郑州|秦岭|江[湖边南])([林周李王张刘陈杨赵吴徐孙胡朱郭罗宋郑谢韩唐冯董萧曹袁邓许傅沈曾彭吕苏卢蒋蔡贾丁魏薛叶阎余潘杜戴夏顾陆姜崔谭秦江裴][\p{Script=Han}]{1,2}?)(?=[和与跟是在，、的回去来发遇继爱得意]|$)/gu;

/** "实习生小陈" */
const NICKNAMED = /(?<=[生员师手警长匠])(小[陈李王张刘林周赵吴孙杨])(?=[发在是和与，的])/g;

/** What an idea is not: the asking, the length, the names, the kind of text. */
const AROUND_THE_IDEA: readonly [RegExp, string][] = [
  [/^(你好[，,！!\s]*|请|麻烦|帮我|给我|为我|我想要?|我要|想要?|来)+/, ""],
  [/^(写|创作|生成|做|编|看|来)?(一[个部篇段](?!人)|个|部)?/, ""],
  [new RegExp(`(一共|总共|共|大概|大约)?(${NUMBER})\\s*集(左右)?的?`), ""],
  [NAMED, ""],
  [new RegExp(`(片名|剧名|名字|名)?(叫做?|是)?${TITLE.source}`), ""],
  [/(微?短剧|剧本|大纲|电视剧|的故事)(?=[，。,.：:\s]|$)/g, ""],
  [/^[\s，,：:的]*(关于|讲述?的?是?|说的?是|名为|叫做?)/, ""],
  [/([，,、；;：:]\s*)+(?=[，,、；;：:。！？!?]|$)/g, ""],
  [/^[\s，,、；;：:。]+|[\s，,、；;：:。]+$/g, ""],
  [/^(一[个位名](?!人)|个)/, ""],
];

/** Finds in a request, as people write it, what the story is to be. */
export function readWish(request: string): Wish {
  const text = request.trim();
  const tale = taleFor(text);
  const idea = ideaIn(text, tale);
  return {
    tale,
    idea,
    title: TITLE.exec(text)?.[1],
    episodeCount: Math.min(wishedEpisodes(text), MOST_EPISODES),
    names: namesIn(text, idea),
  };
}

function namesIn(text: string, idea = ""): string[] {
  const matches = [
    ...text.matchAll(NAMED),
    ...idea.matchAll(MENTIONED),
    ...idea.matchAll(NICKNAMED),
  ];
  const names = [...new Set(matches.map(([, name]) => name!))].slice(0, 4);
  // A heroine without a name comes before the man who has one.
  const isSecond = matches.length === 1 && matches[0]![0].startsWith("男") && text.includes("女主");
  return isSecond ? ["", ...names] : names;
}

/** The word for a genre says more than any number of things that such stories are about. */
export function taleFor(text: string): Tale {
  const fit = ({ kinds, topics }: Tale) =>
    10 * (text.match(kinds)?.length ?? 0) + (text.match(topics)?.length ?? 0);
  const best = Math.max(...TALES.map(fit));
  return best > 0 ? TALES.find((tale) => fit(tale) === best)! : TALES.at(-1)!;
}

function ideaIn(text: string, { kinds }: Tale): string | undefined {
  const around = AROUND_THE_IDEA.reduce((rest, [words, by]) => rest.replace(words, by), text);
  // "悬疑剧，…" and "…，甜宠" only name the genre.
  const idea = around
    .split(/(?<=[，,：:；;。！？!?\s])/)
    .filter((clause) => /[\p{L}\p{N}]/u.test(clause.replace(kinds, "").replace(KIND_WORDS, "")))
    .join("")
    .replace(/[\s，,：:；;。]+$/, "");
  if (idea.length < SHORTEST_IDEA) return undefined;
  return [...idea.replace(/\s+/g, " ")].slice(0, LONGEST_IDEA).join("");
}

/** As many as the person asks for, which may be more than can be written at once. */
export const wishedEpisodes = (text: string): number =>
  readNumber(COUNT.exec(text)?.[1] ?? "") || USUAL_EPISODES;
