/*
 * Picks the one mark to lay over a video: failure, pause, lost network or waiting. The order of
 * the checks matters, since a failed or paused video shows that mark whatever else its player
 * reports.
 */
import { observer } from "mobx-react-lite";
import { Icon } from "../../../ui/Icon";
import { Spinner } from "../../../ui/Spinner";
import type { VideoItemController } from "../VideoItemController";
import styles from "./PlayerMark.module.css";

export const PlayerMark = observer(({ item }: { item: VideoItemController }) => {
  const { player, isPaused } = item;
  if (!player) return null;
  if (player.hasFailed)
    return (
      <span className={styles.words}>
        视频加载失败
        <small>点击重试</small>
      </span>
    );
  if (isPaused)
    return (
      <span className={styles.paused}>
        <Icon name="play" size={72} />
      </span>
    );
  // Only loading and stalled players get past this, so a playing video stays uncovered.
  if (player.state !== "loading" && player.state !== "stalled") return null;
  if (player.trouble === "offline")
    return <span className={styles.words}>网络不可用，恢复后自动播放</span>;
  return (
    <span className={styles.waiting}>
      <Spinner size={32} />
    </span>
  );
});
