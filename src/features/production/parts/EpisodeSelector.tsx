/*
 * Lets the person choose an episode from a strip of numbers, and marks with a badge how much of
 * each is done. What counts as done is up to `progressOf`, so that different tabs can use the same
 * strip. A tap goes to the controller, whose chosen episode then comes back as the marked one.
 */
import { observer } from "mobx-react-lite";
import type { EpisodeModel } from "../../../api/scripts/EpisodeModel";
import { Icon } from "../../../ui/Icon";
import { useCentred } from "../../../ui/useCentred";
import type { ProductionController } from "../ProductionController";
import styles from "./EpisodeSelector.module.css";

interface Props {
  controller: ProductionController;
  /**
   * Tells for each step of an episode whether it is done. On the tab for clips, for example, each shot's clip
   * is a step.
   */
  progressOf: (episode: EpisodeModel) => readonly boolean[];
}

export const EpisodeSelector = observer(({ controller, progressOf }: Props) => {
  const { episodes, episode: chosen } = controller;
  // Gives -1 while no episode is chosen.
  const strip = useCentred(episodes.indexOf(chosen!));
  return (
    <nav ref={strip} className={styles.strip} aria-label="剧集">
      {episodes.map((episode) => (
        <button
          key={episode.id}
          type="button"
          title={episode.title}
          aria-label={`第${episode.episodeNumber}集`}
          aria-current={episode === chosen || undefined}
          onClick={() => controller.showEpisode(episode)}
        >
          {episode.episodeNumber}
          <Badge parts={progressOf(episode)} />
        </button>
      ))}
    </nav>
  );
});

function Badge({ parts }: { parts: readonly boolean[] }) {
  // An episode without steps gets no badge, nor does one with nothing done. This has to come
  // first, since an empty list has no `false` either and would pass as done below.
  if (!parts.includes(true)) return null;
  const isDone = !parts.includes(false);
  return (
    <i data-done={isDone} role="img" aria-label={isDone ? "已完成" : "部分完成"}>
      {isDone && <Icon name="check" size={11} />}
    </i>
  );
}
