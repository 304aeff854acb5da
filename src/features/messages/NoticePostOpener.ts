/*
 * Opens the post that a notice is about, with its comment pinned if it has one. One shared
 * instance serves the message pages, and `openingId` lets their lists mark the row that is
 * loading. The page on top at the time of the tap is remembered, so a late answer can't open a
 * post or report a failure over another page.
 */
import { makeAutoObservable } from "mobx";
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import type { PageEntry } from "../../kernel/PageEntry";
import { pages } from "../../kernel/PageStack";
import { type CommentsVisit, openPost } from "../../posts/openPost";
import { getPostById } from "../../posts/calls/postById";
import { tellFailure } from "../../posts/tellFailure";
import { readCommentContext } from "./readCommentContext";

const LOAD_FAILED = "加载作品失败，请稍后重试";

class NoticePostOpener {
  /** The id of the notice whose post is loading. */
  openingId: string | undefined = undefined;
  /**
   * The page that the current `openingId` belongs to. MobX doesn't observe `#` fields, and nothing
   * needs to render from it.
   */
  #page: PageEntry | undefined;

  constructor() {
    makeAutoObservable(this);
  }

  async open(notice: MessageApiRecord): Promise<void> {
    const page = pages.top;
    // Further taps on the same page are ignored while a post loads. A tap on another page goes
    // through and takes over both fields.
    if (this.openingId !== undefined && this.#page === page) return;
    this.openingId = notice.id;
    this.#page = page;
    try {
      const post = await getPostById(notice.postId);
      // The person may have left the page while the post was loading.
      if (pages.top === page)
        void openPost({ post, sequel: { kind: "related" }, comments: commentIn(notice) });
    } catch (error) {
      if (pages.top === page) tellFailure(error, LOAD_FAILED);
    } finally {
      // Say notice 1 is loading for page A when notice 2 is tapped on page B. When 1 settles,
      // `#page` is B, so `openingId` keeps pointing at 2.
      if (this.#page === page) this.finish();
    }
  }

  /**
   * A method of its own because code after an `await` is outside the MobX action, while this call
   * is one again.
   */
  private finish(): void {
    this.openingId = undefined;
  }
}

function commentIn(notice: MessageApiRecord): CommentsVisit | undefined {
  const { commentId } = notice;
  if (!commentId) return undefined;
  const { rootId } = readCommentContext(notice);
  // With a root, the notice's comment is a reply: root "r1" and comment "c5" pin c5 within the
  // thread of r1. Without one, the comment is itself the root.
  return { pinned: rootId ? { rootId, replyId: commentId } : { rootId: commentId } };
}

export const noticePostOpener = new NoticePostOpener();
