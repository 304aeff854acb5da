/*
 * Closes the list of comments with the one element that fits its state. A failure is checked first
 * and offers a retry, then come loading and the end of the list; otherwise a marker loads the next
 * page when it comes near the view.
 */
import { observer } from "mobx-react-lite";
import { Approach } from "../../ui/Approach";
import { Spinner } from "../../ui/Spinner";
import { useComeback } from "../../ui/useComeback";
import styles from "./CommentListEnd.module.css";
import type { CommentThreadController } from "./CommentThreadController";

export const CommentListEnd = observer(({ thread }: { thread: CommentThreadController }) => {
  const { comments, words } = thread;
  const { state, error, hasFailed, canLoadMore, isLoadingMore } = comments;
  useComeback(error, () => comments.retry());
  if (hasFailed)
    return (
      <button type="button" className={styles.end} onClick={() => void comments.retry()}>
        {state === "loadMoreFailed" ? words.moreFailed : words.loadFailed}
      </button>
    );
  if (isLoadingMore)
    return (
      <p className={styles.end}>
        <Spinner size={14} /> 加载更多...
      </p>
    );
  if (!canLoadMore) return <p className={styles.end}>{words.end}</p>;
  // The key changes with the number of comments, so each page that adds some mounts a new marker.
  // It can then report being seen again, even if it never left the 600px of reach.
  return (
    <div className={styles.end}>
      {words.more}
      <Approach key={comments.items.length} reach="600px" onSeen={() => void comments.loadMore()} />
    </div>
  );
});
