import { segment } from "../api/request";
import { Destination } from "../kernel/Destination";
import type { PagedList } from "../kernel/PagedList";
import type { CardPlace } from "../services/analytics/PostCardAnalytics";
import { isVideo, type Post } from "./Post";

interface PostVisit {
  readonly post: Post;
}

interface DramaVisit extends PostVisit {
  /** The list that the post was found in, which the video feed goes on with. */
  readonly list?: { readonly posts: PagedList<Post>; readonly place: CardPlace };
}

/** A post of pictures or text. */
export const postPage = new Destination<PostVisit>(({ post }) => `/post/${segment(post.id)}`);

/** The same, as the circle shows it. */
export const circlePostPage = new Destination<PostVisit>(
  ({ post }) => `/circle/post?post_id=${segment(post.id)}&type=1`,
);

/** The video feed, from one video on. */
export const dramaPage = new Destination<DramaVisit>(
  ({ post }) => `/drama?postId=${segment(post.id)}`,
);

/** Opens a post from a list. */
export function openPost(visit: DramaVisit): void {
  void (isVideo(visit.post) ? dramaPage.open(visit) : circlePostPage.open({ post: visit.post }));
}
