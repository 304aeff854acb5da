/*
 * Shows the comment thread in its different states, with sample comments in place of the server.
 * The real controller and composer are used, and only the repository is exchanged, so loading,
 * failure and an empty list come about as they do in the app.
 */
import { usePageController } from "../../kernel/PageContext";
import { CommentComposer } from "../../posts/comments/CommentComposer";
import { CommentThread } from "../../posts/comments/CommentThread";
import { CommentThreadController } from "../../posts/comments/CommentThreadController";
import type { CommentRepository } from "../../posts/comments/PostCommentThreadRepository";
import styles from "./Comments.module.css";
import type { GalleryGroup } from "./GalleryGroup";
import { SampleComments } from "./SampleComments";

/**
 * A promise that never settles keeps the thread in its loading state for good.
 */
const never = new Promise<never>(() => {});

class Broken extends SampleComments {
  override load = () => Promise.reject(new Error("没有网络"));
}

class Slow extends SampleComments {
  override load = () => never;
}

export const Comments: GalleryGroup = {
  title: "评论",
  specimens: {
    "评论（长按有更多操作）": () => <Thread create={() => new SampleComments()} />,
    "从消息进入，指向一条回复": () => (
      <Thread create={() => new SampleComments()} pinned={{ rootId: "1", replyId: "12" }} />
    ),
    还没有评论: () => <Thread create={() => new SampleComments([])} />,
    评论加载失败: () => <Thread create={() => new Broken()} />,
    评论加载中: () => <Thread create={() => new Slow()} />,
  },
};

/**
 * Taken from the controller's constructor, so the specimens follow its options when they change.
 */
type Options = ConstructorParameters<typeof CommentThreadController>[1];

/**
 * Takes a function instead of a repository, so that each specimen makes its own comments.
 */
function Thread({ create, ...options }: { create: () => CommentRepository } & Options) {
  const thread = usePageController(() => new CommentThreadController(create(), options));
  return (
    <div className={styles.panel}>
      <div className={styles.list}>
        <CommentThread thread={thread} />
      </div>
      <CommentComposer thread={thread} />
    </div>
  );
}
