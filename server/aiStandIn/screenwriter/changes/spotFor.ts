/*
 * Works out where in the script something new belongs, as an episode and an index into its scenes.
 * Words about the ending or opening choose the episode unless a place was given, and words for
 * before, after or middle choose the index. A separate helper picks evenly spaced items from a
 * list.
 */
import { sentencesOf } from "../story/sentencesOf";
import { type AppEpisode, latestWritten } from "./AppScript";
import { Declined } from "./Declined";
import type { Instruction } from "./Instruction";

export const ENDING =
  /^(?:[把让给在]|[换改写]一?个)?(?:故事|全剧)?的?(?:结尾|大?结局|最后|最终|末尾)/;
export const OPENING = /^(?:[把让给在])?(?:故事|全剧)?的?(?:一?开头|开场|一?开始|开篇)/;
export const BESIDE = /^(?:[之以]?(前|后)面?|(前|后)[面边])/;

export interface Spot {
  readonly episode: AppEpisode;
  readonly index: number;
}

/** Refuses unless exactly one episode is meant. */
export function spotFor({ script, words, place, episodes, scene }: Instruction): Spot {
  const meant = ENDING.test(words) ? -1 : OPENING.test(words) ? 0 : undefined;
  // A given place outranks the words, so "结尾" then no longer jumps to the last episode.
  const named = place || meant === undefined ? episodes : [episodes.at(meant)];
  const [latest] = latestWritten(script);
  const [episode, ...others] = named;
  const [, ...sides] = BESIDE.exec(words) ?? [];
  if (!episode || others.length > 0)
    throw new Declined(
      "这要放在哪一集",
      `第${(latest ?? episodes.at(-1))?.episodeNumber}集，${words.replace(/^[把都]/, "")}`,
    );
  if (!scene) return { episode, index: indexIn(episode, words) };
  // The scene is looked up by identity, so it must be the very object held in the episode. Without
  // "前" the spot is right after it.
  return { episode, index: episode.scenes.indexOf(scene) + (sides.includes("前") ? 0 : 1) };
}

export function indexIn({ scenes, description = "" }: AppEpisode, words: string): number {
  if (OPENING.test(words)) return 0;
  // An episode without scenes is measured by the sentences of its description: five sentences put
  // the middle at index 2.
  const count = scenes.length || sentencesOf(description).length;
  return /^在?中间/.test(words) ? Math.floor(count / 2) : count;
}

/** Picks some episodes or scenes, evenly spread. */
export function spread<T>(episodes: readonly T[], count: number): T[] {
  // Capping the count keeps the picks distinct. Two out of five gives indexes 1 and 4, so the last
  // item is always included.
  const most = Math.min(count, episodes.length);
  return Array.from(
    { length: most },
    (_, index) => episodes[Math.floor(((index + 1) * episodes.length) / most) - 1]!,
  );
}
