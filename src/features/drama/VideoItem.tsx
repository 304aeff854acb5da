import { observer } from "mobx-react-lite";
import { useLayoutEffect, useRef } from "react";
import { CachedImage } from "../../media/CachedImage";
import { coverOf } from "../../posts/Post";
import styles from "./VideoItem.module.css";
import type { VideoItemController } from "./VideoItemController";

/** One page of the feed. The cover shows until there is a picture of the video itself. */
export const VideoItem = observer(({ item }: { item: VideoItemController }) => {
  const { post, player } = item;
  const picture = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (player) picture.current!.append(player.video);
  }, [player]);

  return (
    <article className={styles.item} aria-label={post.title}>
      <CachedImage
        className={styles.cover}
        url={post.homeVideoCoverUrl || coverOf(post)}
        fade={false}
      />
      <div
        ref={picture}
        className={styles.picture}
        data-shown={player?.hasPicture ?? false}
        onClick={item.togglePlay}
      />
    </article>
  );
});
