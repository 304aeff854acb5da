/*
 * Draws the campaign card from plain props, leaving the picture, the close button and the join
 * action to the caller.
 */
import type { ReactNode } from "react";
import type { MessageActivityEntry } from "../../../api/messages";
import styles from "./DiscoverActivityCard.module.css";

/**
 * Stands in for empty texts. The height calculation uses these too, so it measures the same words
 * that are drawn.
 */
export const textsOf = ({ title, details }: MessageActivityEntry) => ({
  title: title || "活动",
  details: details || "用你的创作，让更多人看见历史...",
});

interface Props {
  entry: MessageActivityEntry;
  picture: ReactNode;
  /**
   * Optional, so the card can also be drawn without any actions.
   */
  onJoin?: () => void;
  closeButton?: ReactNode;
}

/** Hooks aren't allowed here, since `drawView` also draws this card without React. */
export function ActivityView({ entry, picture, onJoin, closeButton }: Props) {
  const { title, details } = textsOf(entry);
  return (
    <article className={styles.card}>
      <div className={styles.picture}>
        {picture}
        <button type="button" className={styles.join} onClick={onJoin}>
          参与活动
        </button>
        {closeButton}
      </div>
      <h2>{title}</h2>
      <p>{details}</p>
    </article>
  );
}
