/*
 * Sends likes and favourites to the server and tells the rest of the app the outcome. A toggle
 * function checks the login, the flip toggle decides on the wanted state, and `send` makes the
 * request, then broadcasts on `markedPosts`, or on `lostPosts` if the post is gone.
 */
import { isGone } from "../../api/ApiError";
import { session } from "../../api/Session";
import { markSurely } from "../../api/markSurely";
import { request } from "../../api/request";
import { resolveEventTrackParams } from "../../api/analytics";
import { Broadcast } from "../../kernel/Broadcast";
import { RecordReader } from "../../kernel/RecordReader";
import { AnalyticsContentInteraction } from "../../services/analytics/AnalyticsContentInteraction";
import { analyticsContentOf } from "../analyticsContentOf";
import { postCall } from "../calls/postCall";
import { lostPosts } from "../lostPosts";
import { createFlipToggle } from "./createFlipToggle";
import { type Post, readPost } from "../Post";

export const SOURCE = { circle: 0, elsewhere: 1 } as const;
export type Source = (typeof SOURCE)[keyof typeof SOURCE];

interface Way {
  source?: Source;
  tagId?: string;
  tagName?: string;
}

const EVENTS = {
  LIKE: AnalyticsContentInteraction.forLikeToggle,
  FAVORITE: AnalyticsContentInteraction.forCollectToggle,
};

type Mark = keyof typeof EVENTS;

export interface MarkedPost {
  readonly post: Post;
  readonly mark: Mark;
  readonly isOn: boolean;
}

export const markedPosts = new Broadcast<MarkedPost>();

export const likes = createFlipToggle("liked_posts", (_, on, post: Post, way: Way) =>
  send("LIKE", on, post, way),
);

export const favorites = createFlipToggle("favorite_posts", (_, on, post: Post, way: Way) =>
  send("FAVORITE", on, post, way),
);

/**
 * A guest gets false, and no request is sent.
 */
export async function toggleLikePost(post: Post, way: Way = {}): Promise<boolean> {
  return session.requireLogin() && likes.flip(post.id, post, way);
}

export async function toggleFavoritePost(post: Post, way: Way = {}): Promise<boolean> {
  return session.requireLogin() && favorites.flip(post.id, post, way);
}

async function send(
  action_type: Mark,
  on: boolean,
  post: Post,
  { source = SOURCE.elsewhere, tagId, tagName }: Way,
): Promise<boolean> {
  const content = { ...analyticsContentOf(post), tagId, tagName };
  // The event gets the state that the person is leaving: for a new like `on` is true, so this
  // passes false.
  const event_track_params = resolveEventTrackParams(EVENTS[action_type](content, !on));
  const body = { post_id: post.id, action_type, source, event_track_params };
  const flip = async () => {
    const reply = new RecordReader(await request("POST", "/api/v1/posts/interactions", { body }));
    // An answer without the flag counts as success. Otherwise `createFlipToggle` would see a
    // mismatch and send a second request, which would undo the mark.
    return reply.optionalFlag("is_active") ?? on;
  };
  // Repeating the request blindly could switch the mark back, so `markSurely` is also given a way
  // to look up the present state.
  const isOn = await markSurely(on, flip, () => isMarked(post.id, action_type)).catch((failure) => {
    if (isGone(failure)) lostPosts.send(post.id);
    throw failure;
  });
  // If `createFlipToggle` has to flip twice, listeners hear of both outcomes, the final one last.
  markedPosts.send({ post, mark: action_type, isOn });
  return isOn;
}

async function isMarked(postId: string, mark: Mark): Promise<boolean> {
  const { path, body } = postCall(postId);
  const post = readPost(new RecordReader(await request("POST", path, { body })));
  return mark === "LIKE" ? post.isLiked : post.isFavorited;
}
