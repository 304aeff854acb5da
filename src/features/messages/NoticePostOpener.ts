import { makeAutoObservable } from "mobx";
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import type { PageEntry } from "../../kernel/PageEntry";
import { pages } from "../../kernel/PageStack";
import { type CommentsVisit, openPost } from "../../posts/openPost";
import { getPostById } from "../../posts/calls/postById";
import { tellFailure } from "../../posts/tellFailure";
import { readCommentContext } from "./readCommentContext";

const LOAD_FAILED = "加载作品失败，请稍后重试";

/** Leads from a notice to the post that it is about, and there to the comment that it means. */
class NoticePostOpener {
  /** The notice whose post is on its way. */
  openingId: string | undefined = undefined;
  /** Where it was tapped. */
  #page: PageEntry | undefined;

  constructor() {
    makeAutoObservable(this);
  }

  async open(notice: MessageApiRecord): Promise<void> {
    const page = pages.top;
    // Whoever has left the list and come back no longer waits for the former post.
    if (this.openingId !== undefined && this.#page === page) return;
    this.openingId = notice.id;
    this.#page = page;
    try {
      const post = await getPostById(notice.postId);
      // The person may have gone elsewhere meanwhile.
      if (pages.top === page)
        void openPost({ post, sequel: { kind: "related" }, ...commentIn(notice) });
    } catch (error) {
      if (pages.top === page) tellFailure(error, LOAD_FAILED);
    } finally {
      if (this.#page === page) this.finish();
    }
  }

  private finish(): void {
    this.openingId = undefined;
  }
}

function commentIn(notice: MessageApiRecord): { comments?: CommentsVisit } {
  const { commentId } = notice;
  if (!commentId) return {};
  const { rootId } = readCommentContext(notice);
  return { comments: { pinned: rootId ? { rootId, replyId: commentId } : { rootId: commentId } } };
}

export const noticePostOpener = new NoticePostOpener();
