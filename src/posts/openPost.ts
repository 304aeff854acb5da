import { segment } from "../api/request";
import { Destination } from "../kernel/Destination";
import type { PagedList } from "../kernel/PagedList";
import type { CardPlace } from "../services/analytics/PostCardAnalytics";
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

export interface DramaVisit extends PostVisit {
  readonly sequel?: Sequel;
  /** Where the person found the video. */
  readonly place?: CardPlace;
}

/** A post of pictures or text. */
export const postPage = new Destination<PostVisit>(({ post }) => `/post/${segment(post.id)}`);

/** The same, as the circle shows it. */
export const circlePostPage = new Destination<PostVisit>(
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
