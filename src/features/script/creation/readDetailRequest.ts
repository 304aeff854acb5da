import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { clausesOf } from "./clausesOf";
import { type EpisodeOrder, episodeOrderIn } from "./episodeOrder";
import { episodesInText } from "./episodesInText";
import { hasScenes } from "./scriptProgress";

/**
 * What somebody wants who asks for an episode's details. A `wish` is what else they say: it is for whoever
 * changes a script, and names the episode.
 */
export type DetailRequest =
  /** The scenes of all episodes that have none. */
  | { readonly kind: "all"; readonly wish: string | undefined }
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
  /^的|^(?:第|最后|[\d一二两三四五六七八九十]+个?[场幕]|开头|结尾|结局|标题|台词|对[白话])/;
const OUTLINE = /标题|名字|简介|梗概|摘要/;
const SPARED = /除了|除第|(?:别|不要|不用|不必)再?(?:重|改|动|碰|删|换)/;

export function readDetailRequest(text: string, episodes: readonly EpisodeModel[]): DetailRequest {
  const orders = clausesOf(text).flatMap((clause) => episodeOrderIn(clause) ?? []);
  const order = orders.find(({ name }) => name) ?? orders[0];
  if (!order) return readWish(text, episodes);

  const numbers = new Set(orders.flatMap(({ name }) => episodesInText(name)));
  if (numbers.size > 1 || SPARED.test(text) || (order.isForAll && order.isAnew))
    return { kind: "unclear" };
  if (order.isAnew && PART.test(order.more)) return { kind: "change", wish: text };

  const more = textBeside(orders, text);
  const wishFor = (name: string) => (more ? withName(name, more) : undefined);
  const missing = episodes.filter((episode) => !hasScenes(episode));
  if (order.isForAll) return { kind: "all", wish: wishFor(missing.map(nameOf).join("、")) };

  const [sought] = numbers;
  const episode = episodes.find(({ episodeNumber }) => episodeNumber === sought);
  const wish = wishFor(order.name);
  if (episode && !hasScenes(episode)) return { kind: "missing", episode, wish };
  if (episode && wish && !order.isAnew) return { kind: "change", wish };
  if (episode) return { kind: "rewrite", episode, wish };
  const [next] = missing;
  if (next) return { kind: "missing", episode: next, sought, wish: wishFor(nameOf(next)) };
  // "再写一集" adds one where all are written.
  return more || /再/.test(text) ? { kind: "change", wish: text } : { kind: "none", sought };
}

/** It is about what is there, unless it names an episode that has no scenes yet, or none has any. */
function readWish(text: string, episodes: readonly EpisodeModel[]): DetailRequest {
  const numbers = episodesInText(text);
  const named = episodes.filter(({ episodeNumber }) => numbers.includes(episodeNumber));
  const [episode, ...others] =
    numbers.length > 0 || episodes.some(hasScenes) ? named : episodes.slice(0, 1);
  if (!episode || others.length > 0 || hasScenes(episode) || OUTLINE.test(text))
    return { kind: "change", wish: text };
  return {
    kind: "missing",
    episode,
    wish: named.length > 0 ? text : withName(nameOf(episode), text),
  };
}

/** What is said around the orders. */
const textBeside = (orders: readonly EpisodeOrder[], text: string) =>
  orders
    .reduce((left, { clause, more }) => left.replace(clause, more), text)
    .replace(/([，,。！!；;])[，,。！!；;\s]+/g, "$1")
    .replace(/^[，,。！!；;：:\s]+|[，,。；;\s]+$/g, "");

const withName = (name: string, wish: string) =>
  wish.startsWith(name) ? wish : `${name}，${wish}`;

const nameOf = ({ episodeNumber }: EpisodeModel) => `第${episodeNumber}集`;
