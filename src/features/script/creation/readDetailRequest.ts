import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { clausesOf, withClauses } from "./clausesOf";
import { type EpisodeRequest, episodeRequestIn } from "./episodeRequest";
import { countInText, episodesInText } from "./episodesInText";
import { hasScenes } from "./scriptProgress";

/**
 * What somebody wants who asks for an episode's details. A `wish` is what else they say: it is for whoever
 * changes a script, and names the episode.
 */
export type DetailRequest =
  /** The scenes of all episodes that have none, or of several of them. */
  | {
      readonly kind: "all";
      readonly episodes?: readonly EpisodeModel[] | undefined;
      readonly wish: string | undefined;
    }
  /** Scenes for this one. `sought` is the number that they named, if no episode has that. */
  | {
      readonly kind: "missing";
      readonly episode: EpisodeModel;
      readonly sought?: number | undefined;
      readonly wish: string | undefined;
    }
  | {
      readonly kind: "rewrite";
      readonly episode: EpisodeModel;
      readonly wish: string | undefined;
    }
  /** Something about what is there, which is to stay. */
  | { readonly kind: "change"; readonly wish: string }
  /** They name episodes, but which of them to write isn't plain. */
  | { readonly kind: "unclear" }
  /** There is nothing to write. */
  | { readonly kind: "none"; readonly sought: number | undefined };

/** Those that have scenes written. */
export type WritingRequest = Extract<DetailRequest, { kind: "all" | "missing" | "rewrite" }>;

/** Whoever wants a part of an episode anew keeps the rest of it. */
const PART =
  /^的|^[只就光]?(?:第|最后|[\d一二两三四五六七八九十]+个?[场幕]|开头|结尾|结局|标题|台词)|的部分$/;
const SPEECH = /台词|对[白话]/;
/** "第1集最后一场不好，重写" */
const PART_BEFORE = /[场幕段]|开头|结尾|结局|标题|台词|对[白话]/;
/** "前两集" */
const FIRST = /[前头][\d两二三四五六七八九十]+[集话]/;
/** "先写到第3集" */
const UP_TO = /(?<![\d集话]\s*)写到第/;
/** "从第三集开始写", "第三集往后都写了" */
const SINCE = /从(第[^，]{1,3})[集话](?:开始|写?起|写?到最后)|(第[^，]{1,3})[集话]往后/;
/** "后面两集" */
const NEXT = /[后往]面的?(?=[\d两三四五六七八九十]+[集话])/;
/** "后两集" */
const LAST = /(?<![以之然前])最?后[\d两三四五六七八九十]+[集话]/;
const OUTLINE = /大纲|标题|名字|简介|梗概|摘要/;
const COMPLAINT = /太.+了$|不(?:太|怎么)?(?:满意|喜欢|好|行)|没意思/;
/** "第三集先空着，写第四集" */
const LEFT =
  /(?:先|暂时)[不别][写管动改]|[空留放]着|^跳过|[集话](?:暂时|先)?不要了?$|我(?:自己)?来?写$/;
/**
 * Without one of these, a sentence that names no episode hardly says what its scenes are to be like. "我有点累了"
 * has none.
 */
const WISHED = /[要让加多少更别]|(?<!有)[点些]|有(?![点些])/;
/** "第2集别让江晚发烧了" is about what is planned by now. Scenes written for it would have it. */
const BANNED = /(?:别|不要)再?(?:让|有|出现|写)|不要了?$|删|去掉|砍/;
const KEPT = /保留|不变/;
const SPARED = /除了|除第|(?:别|不要|不用|不必)再?(?:重|改|动|碰|删|换)/;

export function readDetailRequest(said: string, episodes: readonly EpisodeModel[]): DetailRequest {
  const missing = episodes.filter((episode) => !hasScenes(episode));
  const [next] = missing;
  const text = withNames(said, episodes);
  const requests = clausesOf(text)
    .filter((clause) => !LEFT.test(clause))
    .flatMap((clause) => episodeRequestIn(clause) ?? []);
  const request = requests.find(({ name }) => name) ?? requests[0];
  if (!request) return readWish(text, episodes);

  const { isAnew } = request;
  // "第1集太平淡了，重写"
  const names = isAnew && !request.name ? [text] : requests.map(({ name }) => name);
  const numbers = [...new Set(names.flatMap(episodesInText))];
  const [number, ...others] = numbers;
  const several =
    others.length > 0
      ? missing.filter(({ episodeNumber }) => numbers.includes(episodeNumber))
      : missing.slice(0, request.count);
  // Whoever changes scripts can write several anew: "重写第1集和第3集".
  const isPlain = isAnew ? requests.length === 1 && request.name : several.length > 0;
  const isUnclear = others.length > 0 && !isPlain;
  if (isUnclear || (isAnew && number === undefined)) return { kind: "unclear" };
  if (isOfPart(request, text)) return { kind: "change", wish: text };
  if (SPARED.test(text) || (isAnew && KEPT.test(text))) return { kind: "unclear" };
  if (isAnew && others.length > 0) return { kind: "change", wish: text };

  const more = textBeside(requests, text);
  if (request.isForAll) {
    const left = clausesOf(text)
      .filter((clause) => LEFT.test(clause))
      .flatMap(episodesInText);
    const meant = missing.filter(({ episodeNumber }) => !left.includes(episodeNumber));
    const wish = wishFor(meant.map(nameOf).join("、"), more);
    return left.length > 0 ? { kind: "all", episodes: meant, wish } : { kind: "all", wish };
  }
  if (others.length > 0 || several.length > 1)
    return {
      kind: "all",
      episodes: several,
      wish: wishFor(several.map(nameOf).join("、"), more),
    };

  const named = episodes.find(({ episodeNumber }) => episodeNumber === number);
  if (named) {
    const wish = wishFor(request.name || nameOf(named), more);
    if (!hasScenes(named)) return { kind: "missing", episode: named, wish };
    return wish && !isAnew ? { kind: "change", wish } : { kind: "rewrite", episode: named, wish };
  }
  if (next)
    return { kind: "missing", episode: next, sought: number, wish: wishFor(nameOf(next), more) };
  // "再写一集" adds one where all are written, and so does "写第4集" after three.
  const isNext = number === episodes.length + 1 && /写/.test(text);
  return more || isNext || /再/.test(text)
    ? { kind: "change", wish: text }
    : { kind: "none", sought: number };
}

/** Whether the rest of the episode is to stay: "第3集的对白重新写", "写第2集的标题". */
function isOfPart({ name, clause, isAnew, more }: EpisodeRequest, text: string): boolean {
  if (!isAnew) return OUTLINE.test(more);
  return name ? PART.test(more) || SPEECH.test(clause) : PART_BEFORE.test(text);
}

/** Calls by their numbers those without scenes that are meant: "下一集", "前两集", "最后一集". */
function withNames(text: string, episodes: readonly EpisodeModel[]): string {
  const next = episodes.find((episode) => !hasScenes(episode));
  const last = episodes.at(-1);
  if (!next || !last) return text;
  const named = text
    .replace(NEXT, "接下来")
    .replace(/下一?[集话]/, nameOf(next))
    .replace(UP_TO, `写第${next.episodeNumber}到第`)
    .replace(SINCE, (_, ...first) => `${first[0] ?? first[1]}到${last.episodeNumber}集`)
    .replace(
      LAST,
      (words) => `第${last.episodeNumber - countInText(words) + 1}到${last.episodeNumber}集`,
    )
    .replace(FIRST, (words) => {
      const count = countInText(words);
      return next.episodeNumber <= count ? `第1到${count}集` : words;
    });
  return hasScenes(last) ? named : named.replace(/最后一[集话]/, nameOf(last));
}

/** What is said around the requests. Other scenes are the answer to a complaint. */
function textBeside(requests: readonly EpisodeRequest[], text: string): string {
  const isAnew = requests.some((request) => request.isAnew);
  const complaints = clausesOf(text).filter(
    (clause) => LEFT.test(clause) || (isAnew && COMPLAINT.test(clause)),
  );
  return withClauses(text, [
    ...requests.map(({ clause, more }) => [clause, more] as const),
    ...complaints.map((clause) => [clause, ""] as const),
  ]);
}

/** It is about what is there, unless it names an episode that has no scenes yet, or none has any. */
function readWish(text: string, episodes: readonly EpisodeModel[]): DetailRequest {
  const numbers = episodesInText(text);
  const named = episodes.filter(({ episodeNumber }) => numbers.includes(episodeNumber));
  const [episode, ...others] =
    numbers.length > 0 || episodes.some(hasScenes) ? named : episodes.slice(0, 1);
  if (
    !episode ||
    others.length > 0 ||
    hasScenes(episode) ||
    OUTLINE.test(text) ||
    BANNED.test(text)
  )
    return { kind: "change", wish: text };
  if (named.length === 0 && !WISHED.test(text)) return { kind: "unclear" };
  return {
    kind: "missing",
    episode,
    wish: named.length > 0 ? text : wishFor(nameOf(episode), text),
  };
}

const wishFor = (name: string, wish: string): string | undefined =>
  !wish || wish.startsWith(name) ? wish || undefined : `${name}，${wish}`;

const nameOf = ({ episodeNumber }: EpisodeModel) => `第${episodeNumber}集`;
