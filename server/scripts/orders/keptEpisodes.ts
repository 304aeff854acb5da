/*
 * Separates what a message wants left alone from what it wants changed. withoutKept cuts out the
 * former and lists those episode numbers, and withKept puts the former versions of these episodes
 * into a changed script.
 */
import type { AppScript } from "../changes/AppScript";
import { NUMBER, readNumber } from "../story/numbers";

const EPISODE = `第(?:${NUMBER})集`;
const EPISODES = `${EPISODE}(?:[和跟与、]${EPISODE})*`;
const LEFT_ALONE =
  "(?:(?:别|不要|不用|不必|先不|不)再?(?:改|动|碰|换|重写)|不[变用]|保留|先?跳过)(?![^，。]*[“《])";
/** "第2集别动", "第2集和第4集都挺好，别动", "别改第2集", "除了第2集都更搞笑" */
const KEPT = new RegExp(
  `(?<=^|[，。！；\\s])(?:除了?${EPISODES}(?:[以之]?外)?|(?:${LEFT_ALONE})${EPISODES}|${EPISODES}(?:[^，。第]{0,6}好的?，?)?[先就都也]?(?:${LEFT_ALONE}))(?:了|的|(?=都))*(?:[，。！；\\s]+|$|(?=都))`,
  "g",
);
const OTHERS = /(?<=^|[，。！；\s])(?:(?:其他|其它|别的|其余|剩下)(?:的|几?集)*都?|都)(?=.{2})/;

/** What a message says beside what is to stay, and the numbers of the episodes that are. */
export function withoutKept(text: string, { episodes }: AppScript) {
  const names = text.match(KEPT) ?? [];
  const left = text.replace(KEPT, "");
  // If no letter is left, the message only says what stays, and it is returned whole with nothing
  // kept.
  if (names.length === 0 || !/\p{L}/u.test(left)) return { left: text, kept: [] };
  const kept = names.flatMap((name) =>
    (name.match(new RegExp(EPISODE, "g")) ?? []).map((place) => readNumber(place.slice(1, -1))),
  );
  const others = episodes
    .filter(({ episodeNumber }) => !kept.includes(episodeNumber!))
    .map(({ episodeNumber }) => `第${episodeNumber}集`);
  // Of three episodes, “第2集别动，其他几集都更搞笑” leaves “第1集、第3集都更搞笑”.
  return { left: left.replace(OTHERS, `${others.join("、")}都`), kept };
}

/**
 * Former episodes are found by index, so a kept episode must stand at the same index in both
 * scripts.
 */
export const withKept = (script: AppScript, former: AppScript, kept: readonly number[]) => ({
  ...script,
  episodes: script.episodes.map((episode, index) =>
    kept.includes(episode.episodeNumber!) ? former.episodes[index]! : episode,
  ),
});
