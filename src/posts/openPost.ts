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
  readonly place?: CardPlace;
  readonly isPlain?: boolean;
  /** Offers to make a similar work (做同款), if the post has no video. */
  readonly isTemplate?: boolean;
  /**
   * Set for posts from the person's own likes or favourites. Opening one doesn't add it to the viewing
   * history.
   */
  readonly isKnown?: boolean;
  /** Where the person left the video. */
  readonly left?: StopPoint | undefined;
  /** If set, the page leads to the comments. */
  readonly comments?: CommentsVisit;
}

export type Sequel =
  /**
   * The list that the person came from. With `startsHere`, the feed begins at the opened video and can't be
   * refreshed.
   */
  | { readonly kind: "list"; readonly list: PostList; readonly startsHere?: boolean }
  | { readonly kind: "related" };

/** `refresh` shows a failure by itself. */
interface PostList {
  readonly posts: PagedList<Post>;
  readonly returns: Broadcast<void>;
  refresh(): Promise<void>;
}

export interface CommentsVisit {
  readonly pinned?: PinnedComment;
  readonly highlightedId?: string;
  readonly isWriting?: boolean;
}

export interface VideoFeedVisit extends PostVisit {
  /** Reports likes, comments and views as made in the circle (圈子). `postPage` does so by itself. */
  readonly isFromCircle?: boolean;
  readonly sequel?: Sequel;
  readonly isFromAuthor?: boolean;
}

export interface LeftVideo extends StopPoint {
  readonly postId: string;
}

/** The address tells how the post is shown, so that it looks the same after a reload. */
export const postPage = new Destination<PostVisit>(({ post, isPlain, isTemplate }) => {
  const id = segment(post.id);
  if (isPlain) return `/post/${id}${isTemplate ? "?template=1" : ""}`;
  return `/circle/post?post_id=${id}&type=1${isTemplate ? "&template=1" : ""}`;
});

export const videoFeedPage = new Destination<VideoFeedVisit>(
  ({ post }) => `/drama?postId=${segment(post.id)}`,
);

export function openPost(visit: VideoFeedVisit): Promise<LeftVideo | undefined> {
  return (isVideo(visit.post) ? videoFeedPage : postPage).open(visit);
}
