/*
 * Reads, publishes, likes and deletes comments on the server. Each write is handed to a helper
 * together with a way to look at the server, so that an unclear outcome can be settled by what is
 * really there. After a write the kept copy of the post is forgotten, and new or deleted comments
 * are also announced through changedPosts. Loading and liking depend on each other:
 * getPostComments() reports the likes it reads to commentLikes, which loads comments to check a
 * like.
 */
import { type AnalyticsEventTrackParams, resolveEventTrackParams } from "../../api/analytics";
import { NetworkError } from "../../api/ApiError";
import { deleteSurely, isListed } from "../../api/deleteSurely";
import { doSurely } from "../../api/doSurely";
import { markSurely } from "../../api/markSurely";
import type { MessageApiRecord } from "../../api/MessageApiRecord";
import { getMyCommentList } from "../../api/messages";
import { perform, request } from "../../api/request";
import { session } from "../../api/Session";
import type { Decision } from "../../kernel/Decision";
import { MOST_PAGES_SOUGHT, type Page } from "../../kernel/PagedList";
import { RecordReader } from "../../kernel/RecordReader";
import { networkReturns } from "../../platform/networkReturns";
import { launchIpRegion } from "../../services/launchIpRegion";
import { createFlipToggle } from "../marks/createFlipToggle";
import type { Source } from "../marks/interactions";
import { changedPosts } from "../changedPosts";
import { withOwnName } from "../people/withOwnName";
import { forgetPost } from "../calls/postById";
import { type Comment, COMMENT_IDS, readComment } from "./Comment";

export interface CommentPage extends Page<Comment> {
  /** The number of comments on all pages. Under a post, it includes the replies. */
  readonly total: number;
}

interface Wanted {
  postId: string;
  postUserId: string;
  /** The id of a comment, to load its replies instead of the comments on the post. */
  rootId?: string | undefined;
  page: number;
  size: number;
}

interface NewComment {
  postId: string;
  postUserId: string;
  content: string;
  answered?: Pick<Comment, "id" | "rootId"> | undefined;
  toUserId?: string | undefined;
  source: Source;
}

type Place = Pick<Comment, "postId" | "rootId">;

export const commentLikes = createFlipToggle(
  "liked_comments",
  async (comment_id, on, comment: Place) => {
    const { postId } = comment;
    const body = { comment_id, post_id: postId };
    // The request names only the comment, not the wanted state, so the answer's is_active tells
    // how the like stands now. If it is missing, the wanted state is assumed.
    const flip = async () => {
      const reply = await request("POST", "/api/v1/newPost/like/comment", { body });
      return new RecordReader(reply).optionalFlag("is_active") ?? on;
    };
    const isOn = await markSurely(on, flip, () => isCommentLiked(comment_id, comment));
    forgetPost(postId);
    return isOn;
  },
);

/**
 * Gives undefined, not false, if the comment isn't found, so that "unknown" isn't taken for "not
 * liked". With a rootId it searches that thread's replies, otherwise the post's comments and the
 * replies that came with them.
 */
async function isCommentLiked(id: string, { postId, rootId }: Place): Promise<boolean | undefined> {
  for (let page = 1; page <= MOST_PAGES_SOUGHT; page++) {
    const wanted = { postId, postUserId: "", rootId, page, size: 20 };
    const { items, hasMore } = await getPostComments(wanted);
    const all = items.flatMap((comment) => [comment, ...comment.replies]);
    const found = all.find((comment) => comment.id === id);
    if (found || !hasMore) return found?.isLiked;
  }
  return undefined;
}

export async function getPostComments(wanted: Wanted): Promise<CommentPage> {
  const { page, size } = wanted;
  const body = {
    post_id: wanted.postId,
    post_user_id: wanted.postUserId,
    parent_comment_id: wanted.rootId,
    page,
    size,
  };
  // Has to come before the request, since it marks when the likes were asked for; they are handed
  // over once the answer is read.
  const learnLikes = commentLikes.ask();
  const reply = new RecordReader(await request("POST", "/api/v1/newPost/get/comment", { body }));
  const total = reply.integer("total", "total_count");
  // Without a page count from the server, it is worked out: 45 comments at 20 a page give 2.25, so
  // 3 pages, and page 3 has none after it.
  const pages = reply.optionalInteger("pages") ?? Math.ceil(total / size);
  const items = reply.list(["items", "list", "comments"], readComment);
  const all = items.flatMap((comment) => [comment, ...comment.replies]);
  learnLikes(all.map(({ id, isLiked }) => [id, isLiked]));
  return { items, total, hasMore: page < pages };
}

/** Gives undefined if the comment is published, but neither the answer nor a look at the server tells its id. */
export async function createComment(
  { answered, ...comment }: NewComment,
  event: AnalyticsEventTrackParams,
  once: string,
  onLost?: () => void,
): Promise<Comment | undefined> {
  // Passes on at once whatever isn't a network failure. Its signal is never aborted, so nothing
  // but the network's return ends the wait.
  const waitForNetwork = async (failure: unknown) => {
    if (!(failure instanceof NetworkError)) throw failure;
    onLost?.();
    // Rejects only after the network is back, so that nobody sends the comment a second time meanwhile.
    await networkReturns(new AbortController().signal);
    throw failure;
  };
  // These fields serve twice: to recognise the comment in the visitor's own list, and to override
  // the answer at the end. Threads are one level deep: an answer to reply r7 in thread c2 gets c2
  // as its parent, and so does an answer to c2 itself. Only to_comment_id tells them apart.
  const sent = {
    content: comment.content,
    post_id: comment.postId,
    parent_comment_id: answered && (answered.rootId ?? answered.id),
  };
  const body = {
    ...sent,
    user_address: launchIpRegion.province,
    source: comment.source,
    to_user_id: comment.toUserId,
    to_comment_id: answered?.id,
    post_user_id: comment.postUserId || undefined,
    event_track_params: resolveEventTrackParams(event),
  };
  const send = () => request("POST", "/api/v1/newPost/add/comment", { body, once });
  // Remembers that the server accepted the comment, even if a later step fails. Such a failure
  // must not look like an unsent comment, or the visitor would write it again.
  let isPublished = false;
  const written = await doSurely({
    async act() {
      const reply = new RecordReader(await send().catch(waitForNetwork));
      isPublished = true;
      // Without its id, the comment is looked up, as after a lost answer.
      if (!reply.optionalId(...COMMENT_IDS)) throw new NetworkError("响应格式错误");
      return reply.source;
    },
    look: async () => (await getMyCommentList(1)).items,
    // Finds the sent comment by comparing the visitor's own comments before and after. Text and
    // post must match, and the id must be new; otherwise an older comment with the same words
    // under the same post would be taken for it.
    resultBetween(former, present) {
      const isNew = ({ commentId }: MessageApiRecord) =>
        !former.some((each) => each.commentId === commentId);
      const found = present.find(
        (each) => each.content === sent.content && each.postId === sent.post_id && isNew(each),
      );
      return found && { ...found.raw, ...body, comment_id: found.commentId };
    },
  }).catch((failure: unknown) => {
    // A failure counts only if nothing was published. Otherwise the result stays undefined, and
    // the change is still announced below.
    if (!isPublished) throw failure;
  });
  tellChange(comment.postId);
  if (!written) return undefined;
  // The answer may lack the author, who can only be the visitor.
  const user_id = written.user_id ?? session.currentUser?.id;
  return withOwnName(readComment(new RecordReader({ ...written, ...sent, user_id })));
}

export async function deleteComment(
  { id, postId }: Comment,
  event: AnalyticsEventTrackParams,
  once: Decision,
): Promise<void> {
  const body = { comment_id: id, event_track_params: resolveEventTrackParams(event) };
  const remove = () => perform("POST", "/api/v1/newPost/remove/comment", { body, once });
  // The second function tells whether the comment is still among the visitor's own, which settles
  // a deletion whose answer was lost. If deleteSurely() throws, no change is announced.
  await deleteSurely(remove, () => isListed(getMyCommentList, ({ commentId }) => commentId === id));
  tellChange(postId);
}

/**
 * Forgets the post before announcing the change, so that a listener who loads it again doesn't get
 * the old copy.
 */
function tellChange(postId: string): void {
  forgetPost(postId);
  changedPosts.send(postId);
}
