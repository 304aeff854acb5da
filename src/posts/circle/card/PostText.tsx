/*
 * Shows a post's title and words. A long article gets a summary with a button that opens the post,
 * while other text can be unfolded in place. Blank titles and empty texts leave no element behind.
 */
import { useEffect, useRef, useState } from "react";
import { wordsIn } from "../../wordsIn";
import type { Post } from "../../Post";
import styles from "./PostText.module.css";

interface Props {
  post: Post;
  onOpen: () => void;
}

export function PostText({ post, onOpen }: Props) {
  const { title, isLongArticle } = post;
  const text = wordsIn(post);
  return (
    <div className={styles.text}>
      {title.trim() && <h2>{title.trim()}</h2>}
      {isLongArticle && (
        <>
          <p className={styles.summary}>{text}</p>
          <button type="button" className={styles.whole} onClick={onOpen}>
            查看全文
          </button>
        </>
      )}
      {!isLongArticle && text && <Folded key={text} text={text} />}
    </div>
  );
}

/**
 * `PostText` uses the text as the key, so a changed text starts folded and is measured afresh.
 */
function Folded({ text }: { text: string }) {
  const words = useRef<HTMLParagraphElement>(null);
  const [isLong, setLong] = useState(false);
  const [isOpen, setOpen] = useState(false);

  useEffect(() => {
    // Unfolded text no longer overflows. Measuring it would set `isLong` to false and take away
    // the button that folds it again.
    if (isOpen) return;
    const element = words.current!;
    // Reports once on `observe` and again on each change of size, such as a new width. The spare
    // pixel absorbs rounding: 61 against 60 is not long, 62 is.
    const sizes = new ResizeObserver(() =>
      setLong(element.scrollHeight > element.clientHeight + 1),
    );
    sizes.observe(element);
    return () => sizes.disconnect();
  }, [isOpen]);

  return (
    <div className={styles.folded} data-open={isOpen}>
      <p ref={words}>{text}</p>
      {isLong && (
        <button type="button" aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
          {isOpen ? "收起" : "更多"}
        </button>
      )}
    </div>
  );
}
