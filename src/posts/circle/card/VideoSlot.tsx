/*
 * Shows a post's video on its card, as a cover, as the still where it was stopped, or as the
 * running picture if the list's player is on this post. The slot marks itself with the post's id,
 * by which `watchVideos` finds the candidates to play. A tap on the picture opens the video
 * elsewhere, and the sound button acts on the shared player.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import { PlainImage } from "../../../media/PlainImage";
import { partOfScreen } from "../../../media/ShownSize";
import { learnVideoShape } from "../../../player/learnVideoShape";
import { Still } from "../../../player/Still";
import { VideoPicture } from "../../../player/VideoPicture";
import { addressOf } from "../../addressOf";
import { posterOf, type Post } from "../../Post";
import { useVideoShape } from "../../useVideoShape";
import { formatDuration } from "../../../ui/format/formatDuration";
import { Icon } from "../../../ui/Icon";
import type { CircleList } from "../CircleList";
import type { CirclePlayer } from "../CirclePlayer";
import styles from "./VideoSlot.module.css";

const WIDE = 16 / 9;

interface Props {
  list: CircleList;
  post: Post;
  onOpen: () => void;
}

export const VideoSlot = observer(({ list, post, onOpen }: Props) => {
  const { player } = list;
  const { shape, onLoad } = useVideoShape(post, WIDE);
  const isHere = player.isIn(list, post);
  // Where videos don't start by themselves, a slot without the player shows a play icon. It also
  // drops `data-video`, so `watchVideos` doesn't see it.
  const isAtRest = !isHere && !player.startsAlone;
  // The player replaces the whole map when it stores a stop point, and that is what makes this
  // observer notice a new still.
  const still = player.left.get(post.id)?.picture;
  const address = addressOf(post);
  // What `learnVideoShape` returns becomes the effect's cleanup, run when the address changes or
  // the card goes.
  useEffect(() => learnVideoShape(address), [address]);

  // A shape of 0.75 takes 60% of the width, while 1 and above take all of it.
  return (
    <div
      className={styles.slot}
      data-video={isAtRest ? undefined : post.id}
      data-here={isHere}
      style={{ width: shape < 1 ? "60%" : "100%", aspectRatio: shape }}
    >
      <PlainImage
        className={styles.cover}
        url={posterOf(post)}
        shown={partOfScreen(1)}
        fallback={<Icon name="play" size={40} />}
        onLoad={onLoad}
      />
      {still && <Still picture={still} />}
      {isHere && <VideoPicture player={player.core} />}
      <button type="button" className={styles.open} aria-label="播放视频" onClick={onOpen}>
        {isAtRest && <Icon name="play" size={28} />}
      </button>
      {isHere && <Controls player={player} />}
    </div>
  );
});

/**
 * An observer of its own, so that the moving `position` redraws just these controls and not the
 * whole slot.
 */
const Controls = observer(({ player }: { player: CirclePlayer }) => {
  const { core } = player;
  // Without a duration there is no remaining time to show, so the sound button waits too.
  if (core.duration === 0) return null;
  // At 12.4 of 60 seconds the rest is 47.6, which is cut to 47 before formatting.
  return (
    <>
      <button
        type="button"
        className={styles.sound}
        aria-label="声音"
        aria-pressed={!core.isMuted}
        onClick={() => player.toggleMute()}
      >
        <Icon name={core.isMuted ? "muted" : "volume"} size={20} />
      </button>
      <time className={styles.rest}>
        {formatDuration(Math.floor(core.duration - core.position))}
      </time>
    </>
  );
});
