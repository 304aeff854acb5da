import { observer } from "mobx-react-lite";
import type { PagedList } from "../../kernel/PagedList";
import { Approach } from "../../ui/Approach";
import { Spinner } from "../../ui/Spinner";
import { useComeback } from "../../ui/useComeback";
import type { Comment } from "./Comment";
import styles from "./CommentListEnd.module.css";

/** Fetches the next comments before the last one is reached, and tells how that goes. */
export const CommentListEnd = observer(({ comments }: { comments: PagedList<Comment> }) => {
  const { error, hasFailed, canLoadMore, isLoadingMore } = comments;
  useComeback(error, () => comments.retry());
  if (hasFailed)
    return (
      <button type="button" className={styles.end} onClick={() => void comments.retry()}>
        加载失败，点击重试
      </button>
    );
  if (isLoadingMore)
    return (
      <p className={styles.end}>
        <Spinner size={14} /> 加载更多...
      </p>
    );
  if (!canLoadMore) return <p className={styles.end}>暂时没有更多了~</p>;
  return (
    <div className={styles.end}>
      <Approach key={comments.items.length} reach="600px" onSeen={() => void comments.loadMore()} />
    </div>
  );
});
