import { segment } from "../api/request";
import { Destination } from "../kernel/Destination";
import type { Broadcast } from "../kernel/Broadcast";
import type { PagedList } from "../kernel/PagedList";
import type { StopPoint } from "../player/StopPoint";
import type { CardPlace } from "../services/analytics/PostCardAnalytics";
import type { PinnedComment } from "./comments/CommentThreadController";
import { isVideo, type Post } from "./Post";

export interface PostVisit {
  readonly post: Post;
  /** Where the person found it. */
  readonly place?: CardPlace;
  /** Likes and comments count for the circle. */
  readonly isFromCircle?: boolean;
  /** For links and the create page: the post is shown as a work to use, and shared as a text. All others look as in the circle. */
  readonly isPlain?: boolean;
  /** The person has liked or kept it before: looking at it again is no news for their history. */
  readonly isKnown?: boolean;
  /** Where the person left the video. */
  readonly left?: StopPoint | undefined;
  /** Opens the comments too. */
  readonly comments?: CommentsVisit;
}

/** What the video feed plays after, and perhaps before, the video that it was opened with. */
export type Sequel =
  /** The list that the person came from. Of the home feed's lists, only what follows the video. */
  | { readonly kind: "list"; readonly list: PostList; readonly startsHere?: boolean }
  /** Videos that go well after it, and after those. */
  | { readonly kind: "related" };

/** A list on show, which can be asked for newer posts. It tells a failure by itself. */
export interface PostList {
  readonly posts: PagedList<Post>;
  readonly returns: Broadcast<void>;
  refresh(): Promise<void>;
}

/** Where a message leads in the comments. */
export interface CommentsVisit {
  readonly pinned?: PinnedComment;
  readonly highlightedId?: string;
  readonly isWriting?: boolean;
}

export interface VideoFeedVisit extends PostVisit {
  readonly sequel?: Sequel;
  /** The person comes from the author's own page, and a tap on the author leads back there. */
  readonly isFromAuthor?: boolean;
}

/** What a page gives back that was closed on a video. */
export interface LeftVideo extends StopPoint {
  readonly postId: string;
}

/** The page of one post. Its address says how the post looks, also after a reload. */
export const postPage = new Destination<PostVisit>(({ post, isPlain }) =>
  isPlain ? `/post/${segment(post.id)}` : `/circle/post?post_id=${segment(post.id)}&type=1`,
);

/** The video feed. */
export const videoFeedPage = new Destination<VideoFeedVisit>(
  ({ post }) => `/drama?postId=${segment(post.id)}`,
);

/** Opens a post from a list: a video in the video feed. */
export function openPost(visit: VideoFeedVisit): Promise<LeftVideo | undefined> {
  return (isVideo(visit.post) ? videoFeedPage : postPage).open(visit);
}
