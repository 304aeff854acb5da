/*
 * Draws the replies below a top-level comment, with the buttons to unfold, retry and fold them.
 * The state lives in the object that the thread hands out for the root, and each button only calls
 * `showMore` or `hide` on it.
 */
import { observer } from "mobx-react-lite";
import { Spinner } from "../../ui/Spinner";
import { useComeback } from "../../ui/useComeback";
import type { Comment } from "./Comment";
import { CommentItem } from "./CommentItem";
import styles from "./CommentRepliesView.module.css";
import type { CommentThreadController } from "./CommentThreadController";

interface Props {
  root: Comment;
  thread: CommentThreadController;
}

export const CommentRepliesView = observer(({ root, thread }: Props) => {
  const replies = thread.repliesOf(root);
  useComeback(replies.list.error, () => replies.list.retry());
  const isAnyShown = replies.shown.length > 0;
  // Leaves out the whole block for a comment without replies, but keeps it for hidden, failed or
  // loading ones, which need a button or a spinner.
  if (!isAnyShown && !replies.hasMore && !replies.hasFailed && !replies.isLoading) return null;

  // `showMore` also serves as the retry, since it asks for the page again while the replies are
  // open. The number of hidden replies is named only while none is shown.
  return (
    <div className={styles.replies}>
      {replies.shown.map((reply) => (
        <CommentItem key={reply.id} comment={reply} thread={thread} />
      ))}
      <div className={styles.actions}>
        {replies.isLoading && <Spinner size={14} />}
        {replies.hasFailed && (
          <button type="button" onClick={() => void replies.showMore()}>
            回复加载失败，点击重试
          </button>
        )}
        {replies.hasMore && (
          <button type="button" onClick={() => void replies.showMore()}>
            {isAnyShown ? "展开更多回复" : `展开${replies.hiddenCount}条回复`}
          </button>
        )}
        {replies.isOpen && isAnyShown && (
          <button type="button" onClick={() => replies.hide()}>
            收起
          </button>
        )}
      </div>
    </div>
  );
});
