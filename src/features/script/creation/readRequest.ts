import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { ANSWERS, NOTHING_MISSING, type ScriptCreationMode } from "./assistantTexts";
import { countInText, EPISODES, episodesInText } from "./episodesInText";
import { hasScenes } from "./scriptProgress";

export type ScriptRequest =
  /** The app answers by itself. */
  | { readonly answer: string }
  /** Undo the assistant's last change, or redo it. */
  | { readonly undoes: boolean }
  /** Write a new outline. */
  | { readonly mode: "overview" }
  | ScenesRequest
  /** `isTalk` marks a question or a remark, which probably asks for no change. */
  | { readonly mode: "edit"; readonly isTalk?: boolean };

export interface ScenesRequest {
  readonly mode: "detail";
  readonly episodeIds: readonly string[];
  /** Whether to replace scenes that exist already. Otherwise only episodes without scenes are written. */
  readonly isAnew?: boolean;
  /** The number of the episode that the person asked for, if there is no such episode. */
  readonly sought?: number;
  /** What to change in the script after the scenes have been written. */
  readonly wish?: string;
}

/** Splits a message into clauses: "第2，3集" and "他说“走吧！别回头。”" stay one, "写第2集 要有追车" becomes two. */
const CLAUSE_END =
  /(?:[。！？；!?;…\n]+|[，,](?!\s*[0-9]+\s*[集话])|(?<=[\p{Script=Han}\d]{2}) +(?=[\p{Script=Han}\d]{2})|(?<=除了?第?[^第，]{1,9}[集话])[以之]?外?)(?![^“《]*[”》])/u;
const { source: NAMES } = EPISODES;
const COURTESY =
  /谢谢?|感谢|辛苦|[你您早]好?|晚安|拜拜?|[再明天]见|在吗|hi|hello|ok|可以|行|对|嗯|哈|收到|明白|没(?:问题|毛病)|不错|[好行]不[好行]|好|棒|绝|牛|完美|喜欢|满意|爱|这样|\p{Extended_Pictographic}|停|算了|等一?[下等会]|稍等|[别不][用要]?(?:写|改|动|急|生成)|想一?想|看一?看|考虑一?下?|[空留放](?:着|一放)|到这[儿里]|收工|杀青|定稿|累|(?:[今明]天|改天|回头|晚点|等我?想好).{0,4}[写弄说聊改]/iu;
const BESIDE = `${NAMES}|今天|大纲|剧本|故事|写得|一下|[我你您就先再还是都很真太挺多儿着了的吧啊呀啦哦呢吗嘞]|[\\p{P}\\s]`;
const COURTESIES = new RegExp(`${COURTESY.source}|${BESIDE}`, "giu");
const ASKS_PROGRESS =
  /^(?!.*[能可帮把]).*(?:写[完好到]了?(?:吗|么|没有?|第?[几哪].*)$|(?:(?:[共有剩]几|多少)集|哪几集.*写|写了多少).*$|进度.*$)/;
const TAKES_BACK = /^(?:撤[销回]|改回去|恢复)(?:(?:刚[才刚]|上一?次)?的?(?:修改|改动))?吧?$/;

const WRITE =
  "写(?!得)|生成|创作|细化|补[全上齐]|继续|接着|接下来|往下|开[始写工]|动笔|走起|搞定|next|再来$|下一[集话个]|一集一集|[按照].{1,3}来|(?<=第.*)[来出搞整弄]|[来出搞整弄](?=.*第)|来[几一两二三四五六七八九十\\d]+[集话]";
const ALL =
  /都|全部?|所有集?|剩下?|其[他余它]|余下|[还没未]+写|每一?[集话]|各集|批量|一起|完(?!整写)/;
/** Words that may stand around a request to write scenes. */
const AROUND =
  "[几两一二三四五六七八九十\\d]+[集话]|然后|现在|ok|分集|剧集|场景|剧本|正文|内容|详细|完整|对[白话]|请|麻烦|帮[我忙]|想要|[能可好][不否]?[能可好]?以?|直接|快点?|一(?:下|次性?|口气)|试试水?|[看瞧瞅]{2}|出来|下去|重新?|[我你咱们它这那个该样按照给就先也把将再来从头到起出搞整行最前后面和跟与及的得了吧呢啊呀吗嘛啦呗]|[\\p{P}\\s]";
const WRITING = new RegExp(`(?:重新?)?(?:${WRITE})(?:一下)?`);
const PLAIN_REQUEST = new RegExp(`${NAMES}|${WRITING.source}|^的`, "g");
const SCENES = new RegExp(`${NAMES}|${WRITE}|${ALL.source}|${AROUND}`, "giu");
/** "重写" asks for new scenes only if the message also names an episode. */
const ANEW = /重|改写|[再另]\S*一[遍次版]|换一版/;
/** Clauses about episodes that the assistant must not write, such as "第2集先不写" or "第3集我自己来". */
const SPARED =
  /[不别][用要]?[写动](?!得|太)|[集话]我?不要了|[空留放](?:着|一)|跳过|除了?|没想好|自己/;
const WRITES_ALL = /^(?!.*(?:写得|大纲|标题|名字|简介|梗概|第.{1,3}[场幕])).*(?:写|生成|细化)/;
/** What is the same in all episodes, beside the characters. */
const OVERALL = ["剧名", "片名", "剧本标题", "类型", "题材"];
/** Matches what follows "林夏" in "把林夏的年龄改成三十岁". */
const CHANGED =
  /^(?:的(?:名字|年龄|身份|职业|性格))?(?:[改换][成名叫为]|叫《|(?:今年|是)?[\d一二三四五六七八九十]+岁$)/;
const BEGINS_ANEW =
  /大纲.{0,9}重[写新来做]|(?:重[写新来做]|换).{0,4}(?:大纲|故事)(?![的里中结])|推倒/;
const ASKS_FOR_CHANGE =
  /[把将改换加删让给能重]|^(?:[讲用要]|写(?![得错]))|想[要让]|[主角女男]叫|写[成一]|[写编来]一?[个部]|[更点些]$/;
const REMARK =
  /[吗呢]$|为什么|[么啥](?:名字)?$|谁(?!都)|哪|多[久少长大]|[会是]不[会是]|怎么样|几[个场]|^[^要成]{1,12}(?:了|喜欢|不错|好看?|[很真太挺最].{1,4}|有意思|有趣)[啊呀哈哦啦的]*$|^[^第]{1,5}$/;

export function readRequest(
  text: string,
  mode: ScriptCreationMode,
  script: ScriptModel,
): ScriptRequest {
  const { episodes } = script;
  const all = clausesOf(spelledOut(text, episodes));
  const said = all.filter((clause) => !COURTESY.test(clause) || !consistsOf(COURTESIES, clause));
  if (said.length === 0) return { answer: ANSWERS.courtesy(script) };
  if (said.length === 1 && TAKES_BACK.test(said[0]!))
    return { undoes: !said[0]!.startsWith("恢复") };
  if (episodes.length === 0) return mode === "overview" ? { mode } : { answer: ANSWERS[mode] };
  const clauses = said.filter((clause) => !ASKS_PROGRESS.test(clause));
  if (clauses.length === 0) return { answer: ANSWERS.progress(script) };

  const spared = named(all.filter((clause) => SPARED.test(clause)).join(), episodes);
  const others = clauses.filter((clause) => !SPARED.test(clause));
  const scenes = readScenes(others, mode, script, spared);
  if (scenes) return scenes;
  if (BEGINS_ANEW.test(text)) return { mode: "overview" };
  if (clauses.every(isRemark)) return { mode: "edit", isTalk: true };
  return { mode: mode === "overview" && !clauses.every(isName) ? mode : "edit" };
}

function readScenes(
  clauses: readonly string[],
  mode: ScriptCreationMode,
  script: ScriptModel,
  spared: readonly EpisodeModel[],
): ScriptRequest | undefined {
  const { episodes } = script;
  const asking = clauses.filter((clause) => asksForScenes(clause, mode));
  const start = clauses.indexOf(asking[0]!);
  const before = clauses.slice(0, start).filter((clause) => ASKS_FOR_CHANGE.test(clause));
  const request = asking.join("，");
  // The episode may be named in an earlier clause, as in "第三集让他们吵架，写出来吧".
  const isWhole = namesEpisode(request) || ALL.test(request);
  const said = isWhole ? request : [...before, request].join("，");
  const [sought, ...more] = episodesInText(said);
  if (start < 0 || (ANEW.test(said) && sought === undefined)) return undefined;

  const missing = episodes.filter((episode) => !hasScenes(episode) && !spared.includes(episode));
  const isAdding = /[再多][写来加]/.test(said) && (mode === "edit" || missing.length === 0);
  if ((isAdding && sought === undefined) || sought === episodes.length + 1) return { mode: "edit" };

  // What the message asks for besides the scenes, such as the tone in "用轻松的语气写第2集".
  const rest = [...before, ...clauses.slice(start)]
    .filter((clause) => !consistsOf(SCENES, clause))
    .map((clause) => (asking.includes(clause) ? clause.replace(PLAIN_REQUEST, "") : clause));
  const wanted = named(said, episodes);
  const meant = wanted.length > 0 ? wanted : chooseFrom(missing, sought ? "" : said);
  const chosen = meant.filter((episode) => missing.includes(episode));
  if (chosen.length > 0)
    return {
      ...requestFor(chosen, rest, script),
      ...(wanted.length === 0 && sought && { sought }),
    };
  if (wanted.length === 0)
    return {
      answer: !sought && ALL.test(said) ? NOTHING_MISSING : ANSWERS.written(episodes, sought),
    };
  // The call that writes an episode anew takes one episode and no wishes.
  const isPlain = more.length === 0 && rest.length === 0 && !/对[白话]/.test(said);
  return isPlain ? { ...requestFor(wanted, rest, script), isAnew: true } : { mode: "edit" };
}

/** Removes the words one by one, since a single pattern for the whole clause could take very long. */
const consistsOf = (words: RegExp, clause: string) => clause.replace(words, "") === "";

const isName = (clause: string) => /^[的吧场景\s]*$/.test(clause.replace(EPISODES, ""));

const namesEpisode = (clause: string) => episodesInText(clause).length > 0;

function asksForScenes(clause: string, mode: ScriptCreationMode): boolean {
  if (WRITING.test(clause) && consistsOf(SCENES, clause)) return !isLength(clause);
  if (/^下一[集话]/.test(clause)) return !isRemark(clause);
  return mode === "detail" && (isName(clause) || (namesEpisode(clause) && WRITES_ALL.test(clause)));
}

function requestFor(
  chosen: readonly EpisodeModel[],
  rest: readonly string[],
  script: ScriptModel,
): ScenesRequest {
  const general = rest.filter((clause) => changesAllEpisodes(clause, script));
  const special = rest.filter((clause) => !general.includes(clause));
  const place = chosen.map(({ episodeNumber }) => `第${episodeNumber}集`).join("、");
  const needsPlace = special.length > 0 && !special.some(namesEpisode);
  const wish = [...general, ...(needsPlace ? [place] : []), ...special].join("，");
  return { mode: "detail", episodeIds: chosen.map(({ id }) => id), ...(wish && { wish }) };
}

const changesAllEpisodes = (clause: string, { title, characters }: ScriptModel): boolean =>
  [...OVERALL, `《${title}》`, ...characters.map(({ name }) => name)].some((subject) =>
    CHANGED.test(clause.split(subject)[1] ?? ""),
  );

function chooseFrom(missing: readonly EpisodeModel[], said: string): readonly EpisodeModel[] {
  const count = countInText(said);
  if (count === 1 && ALL.test(said)) return missing;
  return /(?<![以之往])后(?!面)/.test(said) ? missing.slice(-count) : missing.slice(0, count);
}

/**
 * If the script has 5 episodes, "从第2集开始" becomes "第2集到第5集", and "最后一集" becomes "第5集". "写到第3集" becomes
 * "写第1集到第3集".
 */
function spelledOut(text: string, episodes: readonly EpisodeModel[]): string {
  const last = `第${episodes.at(-1)?.episodeNumber}集`;
  return text
    .replace(
      /从?(第[^，第]{1,3}[集话])(?:开始|起|往后|以后|之后|(写?)到最后一?集?)/,
      `$1到${last}$2`,
    )
    .replace(/^([^第]*写)到(?=第[^几])/, "$1第1集到")
    .replace("最后一集", last);
}

const named = (text: string, episodes: readonly EpisodeModel[]) =>
  episodes.filter(({ episodeNumber }) => episodesInText(text).includes(episodeNumber));

/** Whether a clause tells how long the story should be, such as "写七集". "先写两集" asks for scenes instead. */
const isLength = (clause: string) =>
  countInText(clause) > 1 && !/[第几多先再来前后下剩都全]/.test(clause);

const isRemark = (said: string) =>
  REMARK.test(said) && !ASKS_FOR_CHANGE.test(said) && !isLength(said);

const clausesOf = (text: string): string[] =>
  text
    .split(CLAUSE_END)
    .map((clause) => clause.trim())
    .filter((clause) => /[^\p{P}\s]/u.test(clause));
