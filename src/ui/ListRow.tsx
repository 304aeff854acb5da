/*
 * Draws a list row as one button, with a picture, a title and time, and a text that may have an
 * unread dot.
 */
import type { ReactNode } from "react";
import styles from "./ListRow.module.css";

interface Props {
  /** A picture 44 pixels wide. */
  picture: ReactNode;
  title: string;
  text: string;
  /**
   * Shown as it stands, so the caller formats it.
   */
  time: string;
  /**
   * Screen readers get the dot as an image labelled 未读.
   */
  hasUnread: boolean;
  onTap: () => void;
}

export function ListRow({ picture, title, text, time, hasUnread, onTap }: Props) {
  return (
    <button type="button" className={styles.row} onClick={onTap}>
      {picture}
      <span className={styles.body}>
        <span className={styles.line}>
          <strong>{title}</strong>
          <time>{time}</time>
        </span>
        <span className={styles.line}>
          <span className={styles.text}>{text}</span>
          {hasUnread && <span className={styles.dot} role="img" aria-label="未读" />}
        </span>
      </span>
    </button>
  );
}
