/*
 * Lays out a post's header, content and comments above a composer with the action bar. Two
 * controllers share the work: one holds the post as shown, the other its comment thread. Both
 * start from the post that was passed in, but what is drawn and shared is read from the first
 * controller, so updates to the post appear everywhere at once.
 */
import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CommentComposer } from "../../posts/comments/CommentComposer";
import { CommentThread } from "../../posts/comments/CommentThread";
import { CommentThreadController } from "../../posts/comments/CommentThreadController";
import { PostCommentThreadRepository } from "../../posts/comments/PostCommentThreadRepository";
import { PostOnShow } from "../../posts/PostOnShow";
import { PostShareSheet } from "../../posts/PostShareSheet";
import type { Post } from "../../posts/Post";
import { haptics } from "../../platform/haptics";
import { Icon } from "../../ui/Icon";
import { TitleBar } from "../../ui/TitleBar";
import { DoubleTapHearts } from "./components/DoubleTapHearts";
import { WaterfallDetailBottomBar } from "./components/WaterfallDetailBottomBar";
import { WaterfallDetailContent } from "./components/WaterfallDetailContent";
import { WaterfallDetailHeader } from "./components/WaterfallDetailHeader";
import styles from "./WaterfallDetailPage.module.css";

/** A post of pictures or text, with its comments. */
export const WaterfallDetailPage = observer((opened: { post: Post }) => {
  // This entry is what `onGone` removes from the stack, so a post that disappears closes its own
  // page and no other.
  const page = usePage();
  const shown = usePageController(
    () => new PostOnShow(opened.post, { onGone: () => pages.remove(page) }),
  );
  // The repository is built from the post as it was opened; later versions held by `shown` do not
  // reach it.
  const thread = usePageController(
    () => new CommentThreadController(new PostCommentThreadRepository(opened.post)),
  );
  const comments = useRef<HTMLElement>(null);
  // The thread's total wins as soon as it is known, even when it is 0: with a total of 0 and 5 on
  // the post, 0 is shown. The heading and the bottom bar both use this value, so they cannot
  // disagree.
  const commentCount = thread.total ?? shown.post.comments;

  function share() {
    haptics.light();
    // Shares the current post rather than `opened.post`, which may be older.
    void PostShareSheet.show(shown.post);
  }

  function showComments() {
    haptics.light();
    // The optional call covers the time before the section is mounted.
    comments.current?.scrollIntoView({ behavior: "smooth" });
  }

  return (
    <main className={styles.page}>
      <TitleBar title="图片详情">
        <button type="button" aria-label="分享" onClick={share}>
          <Icon name="share" />
        </button>
      </TitleBar>
      <div className={styles.scroller}>
        <div className={styles.column}>
          <WaterfallDetailHeader item={shown.post} />
          <DoubleTapHearts onDoubleTap={shown.likeByDoubleTap}>
            <WaterfallDetailContent item={shown.post} />
          </DoubleTapHearts>
          <section ref={comments} className={styles.comments}>
            <h2>
              评论 <span>{commentCount}</span>
            </h2>
            <CommentThread thread={thread} />
          </section>
        </div>
      </div>
      <CommentComposer thread={thread}>
        <WaterfallDetailBottomBar
          post={shown}
          commentCount={commentCount}
          onComments={showComments}
        />
      </CommentComposer>
    </main>
  );
});
