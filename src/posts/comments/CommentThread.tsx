/*
 * Chooses what stands for a thread: an error, placeholders, an invitation to write, or the
 * comments with their replies. The parts share the one controller, and the invitation reaches the
 * input through the draft's signal.
 */
import { observer } from "mobx-react-lite";
import { LoadFailed, NoData } from "../../ui/NoData";
import { CommentItem } from "./CommentItem";
import { CommentListEnd } from "./CommentListEnd";
import { CommentRepliesView } from "./CommentRepliesView";
import styles from "./CommentThread.module.css";
import type { CommentThreadController } from "./CommentThreadController";

export const CommentThread = observer(({ thread }: { thread: CommentThreadController }) => {
  const { comments, draft, words } = thread;

  // A failure fills the view only while there is nothing to show. Once comments are there,
  // `CommentListEnd` reports it below them.
  if (comments.items.length === 0) {
    if (comments.hasFailed)
      return (
        <LoadFailed
          error={comments.error}
          text={words.loadFailed}
          onRetry={() => void comments.retry()}
        />
      );
    // Neither failed nor known to be empty means that the first page is still to come, so the
    // invitation must wait.
    if (!comments.isEmpty) return <Placeholders />;
    return (
      <NoData text={words.empty}>
        <button type="button" className={styles.invitation} onClick={() => draft.write()}>
          来说点什么吧~
        </button>
      </NoData>
    );
  }

  return (
    <div className={styles.thread}>
      {comments.items.map((comment) => (
        <div key={comment.id} className={styles.branch}>
          <CommentItem comment={comment} thread={thread} />
          <CommentRepliesView root={comment} thread={thread} />
        </div>
      ))}
      <CommentListEnd thread={thread} />
    </div>
  );
});

/**
 * The widths serve as keys too, so they must differ from each other.
 */
function Placeholders() {
  return (
    <div className={styles.placeholders} role="progressbar" aria-label="加载中">
      {[70, 45, 85, 60].map((width) => (
        <div key={width}>
          <span />
          <p style={{ width: `${width}%` }} />
        </div>
      ))}
    </div>
  );
}
