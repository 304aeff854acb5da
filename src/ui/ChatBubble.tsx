import styles from "./ChatBubble.module.css";
import { Icon } from "./Icon";

interface Props {
  text: string;
  mine: boolean;
  avatar?: string;
}

/** A message in the chat with the script assistant. */
export function ChatBubble({ text, mine, avatar }: Props) {
  return (
    <div className={styles.row} data-mine={mine}>
      <span className={styles.avatar}>
        {avatar ? <img src={avatar} alt="" /> : <Icon name="person" size={20} />}
      </span>
      <p className={styles.bubble}>{text}</p>
    </div>
  );
}
