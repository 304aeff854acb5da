import { segment } from "../api/request";
import { Destination } from "../kernel/Destination";
import type { PagedList } from "../kernel/PagedList";
import type { CardPlace } from "../services/analytics/PostCardAnalytics";
import type { PinnedComment } from "./comments/CommentThreadController";
import { isVideo, type Post } from "./Post";

interface PostVisit {
  readonly post: Post;
}

/** What the video feed plays after, and perhaps before, the video that it was opened with. */
export type Sequel =
  /** The list that the person came from. Of the home feed's lists, only what follows the video. */
  | { readonly kind: "list"; readonly posts: PagedList<Post>; readonly startsHere?: boolean }
  /** Videos that go well after it, and after those. */
  | { readonly kind: "related" };

/** Where a message leads in the comments. */
export interface CommentsVisit {
  readonly pinned?: PinnedComment;
  readonly highlightedId?: string;
  readonly isWriting?: boolean;
}

export interface DramaVisit extends PostVisit {
  readonly sequel?: Sequel;
  /** Where the person found the video. */
  readonly place?: CardPlace;
  /** Likes and comments count for the circle. */
  readonly isFromCircle?: boolean;
  /** The person comes from the author's own page, and a tap on the author leads back there. */
  readonly isFromAuthor?: boolean;
  /** Not published: there is only the video, and nothing to like or to say. */
  readonly isPrivate?: boolean;
  /** In seconds, how far the person had watched the video. */
  readonly resumeAt?: number;
  /** Opens the comments too. */
  readonly comments?: CommentsVisit;
}

/** A post of pictures or text. */
export const postPage = new Destination<PostVisit>(({ post }) => `/post/${segment(post.id)}`);

export interface CirclePostVisit extends PostVisit {
  /** In seconds, how far the person had watched the video. */
  readonly resumeAt?: number;
  /** Opens at the comments. */
  readonly comments?: CommentsVisit | undefined;
}

/** Any post, as the circle shows it. */
export const circlePostPage = new Destination<CirclePostVisit>(
  ({ post }) => `/circle/post?post_id=${segment(post.id)}&type=1`,
);

/** The video feed. */
export const dramaPage = new Destination<DramaVisit>(
  ({ post }) => `/drama?postId=${segment(post.id)}`,
);

/** Opens a post from a list. */
export function openPost(visit: DramaVisit): void {
  void (isVideo(visit.post) ? dramaPage.open(visit) : circlePostPage.open({ post: visit.post }));
}
