/*
 * Shows the text of a comment as a button that calls `onTap`, in a short form until the person
 * asks for the whole.
 */
import { useState } from "react";
import type { Comment } from "./Comment";
import styles from "./CommentText.module.css";

interface Props {
  comment: Comment;
  onTap: () => void;
}

export function CommentText({ comment: { content, addressee }, onTap }: Props) {
  const [isWhole, setWhole] = useState(false);
  const [isCut, setCut] = useState(false);

  // A new function on each render makes React call this ref again, so changed text is measured
  // anew. One pixel of difference is put down to rounding: 61 against 60 isn't cut, 62 is.
  function measure(text: HTMLElement | null) {
    if (text && !isWhole) setCut(text.scrollHeight > text.clientHeight + 1);
  }

  return (
    <>
      <button type="button" className={styles.text} aria-description="点按回复" onClick={onTap}>
        <span ref={measure} className={isWhole ? undefined : styles.short}>
          {addressee && (
            <>
              回复 <span className={styles.addressee}>{addressee.name || "用户"}</span>：
            </>
          )}
          {content}
        </span>
      </button>
      {isCut && !isWhole && (
        <button type="button" className={styles.more} onClick={() => setWhole(true)}>
          展开全文
        </button>
      )}
    </>
  );
}
