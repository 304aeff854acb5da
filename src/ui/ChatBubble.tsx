import type { ReactNode } from "react";
import styles from "./ChatBubble.module.css";

interface Props {
  text: string;
  mine: boolean;
  avatar: ReactNode;
}

/** A message in the chat with the script assistant. */
export function ChatBubble({ text, mine, avatar }: Props) {
  return (
    <div className={styles.row} data-mine={mine}>
      {avatar}
      <p className={styles.bubble}>{text}</p>
    </div>
  );
}
