/*
 * Lays out one notice as a row with two separate tap targets: the avatar opens the person's page,
 * while the name, deed and time together call onTap. Children go below that text, and the row ends
 * in whatever the caller passes or else in the notice's cover. Quote stands apart and isn't used
 * by the row itself.
 */
import type { ReactNode } from "react";
import type { MessageApiRecord } from "../../../api/MessageApiRecord";
import { CachedImage } from "../../../media/CachedImage";
import { CustomAvatar } from "../../../media/CustomAvatar";
import { square } from "../../../media/ShownSize";
import { openPersonPage } from "../../../posts/people/openPersonPage";
import { formatMessageTime } from "../formatMessageTime";
import styles from "./NoticeRow.module.css";

interface Props {
  notice: MessageApiRecord;
  /** What the person did, such as 赞了你的内容. */
  deed: string;
  /** Replaces a missing name in the avatar. */
  initial?: string;
  mark?: ReactNode;
  onTap: () => void;
  children?: ReactNode;
  /**
   * Takes the place of the cover. Null or undefined keeps the cover, while false leaves that end
   * empty.
   */
  end?: ReactNode;
}

export function NoticeRow({ notice, deed, initial, mark, onTap, children, end }: Props) {
  const { userId, userName, avatarUrl, coverUrl, createdAt } = notice;
  // An empty name falls back too. The avatar tries initial before this placeholder.
  const name = userName || "未知用户";
  return (
    <article className={styles.row}>
      <button
        type="button"
        className={styles.avatar}
        aria-label={`${name}的主页`}
        onClick={() => openPersonPage({ id: userId, name: userName, avatarUrl })}
      >
        <CustomAvatar url={avatarUrl} name={userName || initial || name} size={44} />
      </button>
      <div className={styles.body}>
        <button type="button" className={styles.what} onClick={onTap}>
          <span className={styles.name}>
            <strong>{name}</strong>
            {mark}
          </span>
          <span className={styles.deed}>
            {deed}
            {"  "}
            <time>{formatMessageTime(createdAt)}</time>
          </span>
        </button>
        {children}
      </div>
      {end ?? <Cover url={coverUrl} />}
    </article>
  );
}

/**
 * The span stays even without a url, and an image that fails leaves an empty span.
 */
function Cover({ url }: { url: string }) {
  return (
    <span className={styles.cover}>
      {url && <CachedImage url={url} shown={square(52)} fade={false} errorView={<span />} />}
    </span>
  );
}

export function Quote({ text }: { text: string }) {
  // Blank text gives an empty string, for which React draws nothing.
  return text.trim() && <p className={styles.quote}>{text.trim()}</p>;
}
