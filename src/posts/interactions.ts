import { session } from "../api/Session";
import { request } from "../api/request";
import { resolveEventTrackParams } from "../api/analytics";
import { RecordReader } from "../kernel/RecordReader";
import { AnalyticsContentInteraction } from "../services/analytics/AnalyticsContentInteraction";
import { type AnalysedPost, analyticsContentOf } from "./analyticsContentOf";
import { createFlipToggle } from "./createFlipToggle";
import { forgetPost } from "./postById";

/** Where the person came upon a post, by the numbers of the wire. */
export const SOURCE = { circle: 0, elsewhere: 1 } as const;
export type Source = (typeof SOURCE)[keyof typeof SOURCE];

interface Way {
  source?: Source;
  /** The tag under which the person found the post. */
  tagId?: string;
  tagName?: string;
}

type LikeablePost = AnalysedPost & { readonly isLiked: boolean };
type KeepablePost = AnalysedPost & { readonly isFavorited: boolean };

/** The signed-in person's likes of posts, the same on every screen. Buttons change them by `toggleLikePost`. */
export const likes = createFlipToggle((_, on, post: AnalysedPost, way: Way) =>
  send("LIKE", post, way, AnalyticsContentInteraction.forLikeToggle(contentOf(post, way), !on)),
);

/** As `likes`, for what the person keeps. */
export const favorites = createFlipToggle((_, on, post: AnalysedPost, way: Way) =>
  send(
    "FAVORITE",
    post,
    way,
    AnalyticsContentInteraction.forCollectToggle(contentOf(post, way), !on),
  ),
);

/** Likes a post or takes that back, and gives what came of it. A guest is asked to log in. */
export async function toggleLikePost(post: LikeablePost, way: Way = {}): Promise<boolean> {
  return session.requireLogin() && likes.flip(post.id, post.isLiked, post, way);
}

export async function toggleFavoritePost(post: KeepablePost, way: Way = {}): Promise<boolean> {
  return session.requireLogin() && favorites.flip(post.id, post.isFavorited, post, way);
}

function contentOf(post: AnalysedPost, { tagId, tagName }: Way) {
  return { ...analyticsContentOf(post), tagId, tagName };
}

async function send(
  action_type: "LIKE" | "FAVORITE",
  { id }: AnalysedPost,
  { source = SOURCE.elsewhere }: Way,
  event: Parameters<typeof resolveEventTrackParams>[0],
): Promise<boolean> {
  const event_track_params = resolveEventTrackParams(event);
  const body = { post_id: id, action_type, source, event_track_params };
  const reply = new RecordReader(await request("POST", "/api/v1/posts/interactions", { body }));
  forgetPost(id);
  return reply.flag("is_active");
}
