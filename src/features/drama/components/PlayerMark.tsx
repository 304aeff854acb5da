/*
 * Chooses at most one mark by the order of its checks: failure comes before pause, and pause
 * before the spinner for loading or stalled. Without a player, or in another state, nothing covers
 * the picture.
 */
import { observer } from "mobx-react-lite";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import type { VideoItemController } from "../VideoItemController";
import styles from "./PlayerMark.module.css";

/** Says over the video why it stands still. */
export const PlayerMark = observer(({ item }: { item: VideoItemController }) => {
  const { player, isPaused } = item;
  if (!player) return null;
  // A failed video that is also paused says that it failed, since a play icon would promise
  // something.
  if (player.state === "failed") return <span className={styles.failed}>视频加载失败</span>;
  if (isPaused)
    return (
      <span className={styles.paused}>
        <Icon name="play" size={72} />
      </span>
    );
  if (player.state !== "loading" && player.state !== "stalled") return null;
  return (
    <span className={styles.waiting}>
      <Spinner size={32} />
    </span>
  );
});
