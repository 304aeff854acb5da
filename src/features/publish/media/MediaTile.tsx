/*
 * Draws one item of the list with the controls that fit its state: a veil while it is prepared or
 * after a failed upload, a bar while it uploads, and buttons to remove or replace it unless the
 * list is locked. The tile keeps no state of its own; it reads the item and hands each tap to the
 * item, the list or openItem.
 */
import { observer } from "mobx-react-lite";
import type { MouseEvent, ReactNode } from "react";
import { Icon } from "../../../ui/Icon";
import type { MediaList } from "./MediaList";
import { ItemPicture } from "./ItemPicture";
import type { MediaItem } from "./MediaItem";
import styles from "./MediaTile.module.css";
import { openItem } from "./openItem";

interface Props {
  list: MediaList;
  item: MediaItem;
  /** Counted from 1. */
  position?: number;
  isWhole?: boolean;
  isHeld?: boolean;
  children?: ReactNode;
}

export const MediaTile = observer((props: Props) => {
  const { list, item, position, isWhole, isHeld, children } = props;
  // `hasFailed` is false while there is work, so the veil for retrying never covers the progress
  // bar.
  const { isVideo, work, hasFailed, progress } = item;
  const kind = isVideo ? "视频" : "图片";
  // Tells the tiles of a grid apart for screen readers: the second picture is 图片2, while a single
  // tile has no number.
  const name = kind + (position ?? "");

  function open({ currentTarget }: MouseEvent) {
    // The image is null where ItemPicture draws a video element or a plain black area.
    openItem(item, currentTarget.querySelector("img"));
  }

  return (
    <div className={styles.tile} data-held={isHeld}>
      <button
        type="button"
        className={styles.picture}
        aria-label={`查看${name}`}
        disabled={work === "preparing"}
        onClick={open}
      >
        <ItemPicture item={item} isWhole={isWhole} />
        {isVideo && work !== "preparing" && !hasFailed && (
          <span className={styles.play}>
            <Icon name="play" size={28} />
          </span>
        )}
      </button>
      {work === "preparing" && <p className={styles.veil}>正在准备{kind}…</p>}
      {work === "uploading" && (
        <progress className={styles.progress} aria-label={`上传${name}`} value={progress} />
      )}
      {hasFailed && (
        <p className={styles.veil}>
          网络好像开小差了，
          <button type="button" onClick={() => void item.retry()}>
            点击重试
          </button>
        </p>
      )}
      {!list.isLocked && (
        <button
          type="button"
          className={styles.remove}
          aria-label={`移除${name}`}
          onClick={() => void list.remove(item)}
        >
          <Icon name="clear" size={18} />
        </button>
      )}
      <div className={styles.changes}>
        {children}
        {!list.isLocked && (
          <button type="button" aria-label={`更换${name}`} onClick={() => void list.choose(item)}>
            更换
          </button>
        )}
      </div>
    </div>
  );
});
