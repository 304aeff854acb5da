/*
 * Shows one post with its pictures or video, its comments and the bar for writing and liking. The
 * controller supplies the post, its live state and a comment thread that exists only once the post
 * is published; sharing, liking, the comment section and the composer all depend on that thread.
 * Pulling down refreshes through the controller, while returning to the page refreshes the post
 * alone. A visit that asks for comments scrolls to them shortly after opening.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from "react";
import { usePage, usePageController, useReturn } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { haptics } from "../../platform/haptics";
import { readArticle } from "../../posts/article";
import { CommentComposer } from "../../posts/comments/CommentComposer";
import { CommentThread } from "../../posts/comments/CommentThread";
import { createSame } from "../../generation/createSame";
import { AuthorRow } from "../../posts/people/AuthorRow";
import type { PostVisit } from "../../posts/openPost";
import { isVideo, type Post } from "../../posts/Post";
import { PostMarks } from "../../posts/marks/PostMarks";
import type { PostOnShow } from "../../posts/PostOnShow";
import { PostShareSheet } from "../../posts/share/PostShareSheet";
import { useDoubleTapLike } from "../../posts/marks/useDoubleTapLike";
import { formatCount } from "../../ui/format/formatCount";
import { Icon } from "../../ui/Icon";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { TitleBar } from "../../ui/TitleBar";
import { PostContent } from "./components/PostContent";
import styles from "./PostPage.module.css";
import { PostPageController } from "./PostPageController";

/**
 * The wait before the page scrolls to the comments that the visit asked for.
 */
const COMMENTS_AFTER_MS = 220;

export const PostPage = observer((visit: PostVisit) => {
  const entry = usePage();
  // The controller calls back when the post is gone, and the page then removes its own entry from
  // the stack.
  const page = usePageController(() => new PostPageController(visit, () => pages.remove(entry)));
  // The state initializer keeps one pull object across renders, so a render in the middle of a
  // pull does not reset it.
  const [pull] = useState(() => new PullToRefresh(() => page.refresh()));
  const scroller = useRef<HTMLDivElement>(null);
  const comments = useRef<HTMLElement>(null);
  const { post, shown, thread } = page;
  useReturn(() => void shown.refresh());

  function showComments(isWriting = false) {
    // The section is rendered only with a thread, so the ref can be empty and nothing scrolls.
    comments.current?.scrollIntoView({ behavior: "smooth" });
    // Read from the page, as the post may have passed its review since this function was made.
    if (isWriting) page.thread?.draft.write();
  }

  // On a visit that is not plain, a tap ends any answer in progress before writing starts, so the
  // order of the two calls matters. A plain visit only scrolls.
  function tapComments() {
    if (!visit.isPlain) thread?.draft.stopAnswering();
    showComments(!visit.isPlain);
  }

  // As an effect event this reads the latest visit when the timer fires, without making the effect
  // below start over whenever the visit changes.
  const showWantedComments = useEffectEvent(() => {
    const { isWriting, highlightedId, pinned } = visit.comments ?? {};
    // A highlighted or pinned comment scrolls into view by itself.
    if (visit.comments && !highlightedId && !pinned) showComments(isWriting);
  });
  // The timer belongs to the page's scope, and what `after` returns serves as the effect's
  // cleanup.
  useEffect(() => page.scope.after(COMMENTS_AFTER_MS, () => showWantedComments()), [page]);

  return (
    <main className={styles.page}>
      <TitleBar title={titleFor(post)}>
        {visit.isTemplate && !isVideo(post) && (
          <button type="button" className={styles.same} onClick={() => void createSame(visit.post)}>
            做同款
          </button>
        )}
        {thread && (
          <button type="button" aria-label="分享" onClick={() => share(post, visit)}>
            <Icon name="share" />
          </button>
        )}
      </TitleBar>
      <div ref={scroller} className={styles.scroller}>
        <PullSpace pull={pull} scroller={scroller}>
          <div className={styles.column}>
            <div className={styles.author}>
              <AuthorRow post={post} />
            </div>
            <Likeable shown={shown} canLike={thread !== undefined}>
              <PostContent page={page} onComments={showComments} />
            </Likeable>
            {thread && (
              <section ref={comments} className={styles.comments}>
                <h2>
                  评论 <span>{formatCount(shown.commentCount)}</span>
                </h2>
                <CommentThread thread={thread} />
              </section>
            )}
          </div>
        </PullSpace>
      </div>
      {thread && (
        <CommentComposer thread={thread}>
          <PostMarks post={shown} onComments={tapComments} />
        </CommentComposer>
      )}
    </main>
  );
});

interface LikeableProps {
  shown: PostOnShow;
  canLike: boolean;
  children: ReactNode;
}

/**
 * A component of its own, so that the double tap's hook and hearts stay around the content.
 * Without a thread, taps are ignored.
 */
function Likeable({ shown, canLike, children }: LikeableProps) {
  const { tap, hearts } = useDoubleTapLike(shown);
  return (
    <div className={styles.likeable} onClick={canLike ? tap : undefined} role="presentation">
      {children}
      {hearts}
    </div>
  );
}

function share(post: Post, { isPlain }: PostVisit) {
  haptics.light();
  void (isPlain ? PostShareSheet.showPlain(post) : PostShareSheet.show(post));
}

/**
 * The article check comes first: even a video post gets the article title if its description
 * contains pictures.
 */
function titleFor(post: Post): string {
  if (post.isLongArticle || readArticle(post.description).imageUrls.length > 0) return "长文详情";
  return isVideo(post) ? "视频详情" : "图片详情";
}
