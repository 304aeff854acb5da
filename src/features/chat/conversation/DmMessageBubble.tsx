/*
 * Draws one message of a chat with its sender's picture, and above it the time if there was a
 * pause. Own messages also show how sending went: a spinner, or a button to try again and the
 * reason for the failure. Text and images have their own views, and retrying or removing goes
 * through the chat controller.
 */
import { observer } from "mobx-react-lite";
import { dmFormatTime } from "../../../chat/dmFormatTime";
import type { DmMessage } from "../../../chat/DmMessage";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { openPersonPage } from "../../../posts/people/openPersonPage";
import { copyAndTell } from "../../../ui/copyAndTell";
import { Spinner } from "../../../ui/Spinner";
import { useLongPress } from "../../../ui/useLongPress";
import type { DmChatController } from "./DmChatController";
import styles from "./DmMessageBubble.module.css";
import { DmMessageImage } from "./DmMessageImage";
import { keyOf } from "./MessageBlock";

/** A message shows its time if it is the first loaded one, or came this long after the one before it. */
const PAUSE_MS = 5 * 60_000;

interface Props {
  chat: DmChatController;
  message: DmMessage;
  /**
   * Undefined for the first loaded message.
   */
  previous: DmMessage | undefined;
}

export const DmMessageBubble = observer(({ chat, message, previous }: Props) => {
  const { type, status, createdAt, errorMessage } = message;
  const isOwn = chat.isOwn(message);
  // Owner and peer have the same shape, so the rest needn't tell them apart.
  const person = isOwn ? chat.owner : chat.peer;
  const isNewest = chat.newestMessage === message;
  // After a message at 12:00:00, one at 12:04:59 shows no time, while one at 12:05:00 reaches the
  // 300000 ms and does.
  const isAfterPause = !previous || createdAt.getTime() - previous.createdAt.getTime() >= PAUSE_MS;

  // The spinner here is for texts; an image's view gets the message and can show its own state.
  // The reason for a failed text appears just under the newest message, so that old failures don't
  // fill the chat. A failed image keeps its reason wherever it stands, because the button that
  // deletes it sits in the same line.
  return (
    <>
      {isAfterPause && <Time time={createdAt} />}
      <article className={styles.row} data-own={isOwn} data-key={keyOf(message)}>
        <button
          type="button"
          className={styles.avatar}
          aria-label={`${person.name}的主页`}
          onClick={() => openPersonPage({ ...person, avatarUrl: person.avatar })}
        >
          <CustomAvatar url={person.avatar} name={person.name} size={36} />
        </button>
        {type === "image" ? (
          <DmMessageImage message={message} isOwn={isOwn} />
        ) : (
          <Text message={message} />
        )}
        {isOwn && status === "sending" && type === "text" && (
          <span className={styles.sending}>
            <Spinner size={18} label="发送中" />
          </span>
        )}
        {isOwn && status === "failed" && (
          <button
            type="button"
            className={styles.failed}
            aria-label="重新发送"
            onClick={() => void chat.retry(message)}
          >
            !
          </button>
        )}
      </article>
      {isOwn && status === "failed" && errorMessage && (isNewest || type === "image") && (
        <p className={styles.problem}>
          {errorMessage}
          {type === "image" && (
            <button type="button" onClick={() => chat.remove(message)}>
              删除
            </button>
          )}
        </p>
      )}
    </>
  );
});

function Text({ message: { content } }: Pick<Props, "message">) {
  // A long press copies the whole content of the message, not a selection.
  const text = useLongPress<HTMLParagraphElement>(() => void copyAndTell(content));
  return (
    <p ref={text} className={styles.text}>
      {content}
    </p>
  );
}

/**
 * The attribute carries the exact time in ISO form, while the reader sees the formatted one. As an
 * observer, it is drawn again if observable state read by the formatting changes.
 */
const Time = observer(({ time }: { time: Date }) => (
  <time className={styles.time} dateTime={time.toISOString()}>
    {dmFormatTime(time)}
  </time>
));
