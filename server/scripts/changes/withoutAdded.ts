import { sentencesOf } from "../story/sentencesOf";
import { type AppEpisode, type AppScript, isSame } from "./AppScript";

/** Takes back what an order has added: `again` is the script with the same added once more. */
export const withoutAdded = (script: AppScript, again: AppScript): AppScript => ({
  ...script,
  episodes: script.episodes.map((episode, index) => withoutLast(episode, again.episodes[index]!)),
});

const withoutLast = (episode: AppEpisode, again: AppEpisode): AppEpisode => ({
  ...episode,
  description: shortened(
    sentencesOf(episode.description ?? ""),
    sentencesOf(again.description ?? ""),
  ).join(""),
  scenes: shortened(episode.scenes, again.scenes),
});

/** The former addition stands where another would come, or right before it at the end. */
function shortened<Part>(parts: readonly Part[], more: readonly Part[]): readonly Part[] {
  const count = more.length - parts.length;
  if (count <= 0) return parts;
  const index = more.findIndex((part, at) => !isSame(part, parts[at]));
  return parts.toSpliced(index === parts.length ? index - count : index, count);
}
