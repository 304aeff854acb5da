/*
 * Loads pages of posts for the circle, for a user's works and for the person's own, liked,
 * favorited and viewed posts. Each function builds a request body and leaves sending and reading
 * to `fetchPosts`. Only `getOwnPosts` changes the result afterwards.
 */
import type { Page } from "../../kernel/PagedList";
import type { Post, PostContentType } from "../Post";
import { fetchPosts } from "./feeds";
import { SCOPES } from "./streamCall";

export type PostSorting = "hot" | "published_at desc";

/** 0 waiting, 1 approved, 2 failed. */
export type ReviewState = 0 | 1 | 2;
const EVERY_STATE: readonly ReviewState[] = [0, 1, 2];

/**
 * Shared by all the requests here, so a type added to this list appears in each of them.
 */
const WORKS: readonly PostContentType[] = ["IMAGE_SET", "VIDEO", "IMAGE_TEXT"];
const SIZE = 20;
/**
 * The page size decides which posts a page number means: page 3 starts at post 21 here, but at
 * post 41 with `SIZE`. Keep it the same for all pages of one list.
 */
const HISTORY_SIZE = 10;

export function getCirclePosts(
  sorting: PostSorting,
  page: number,
  size = SIZE,
): Promise<Page<Post>> {
  const body = {
    type_list: SCOPES.circle,
    content_type_list: WORKS,
    order_by: sorting,
    page,
    size,
  };
  return fetchPosts("/api/v1/newPost/tag/post/list", body, 1);
}

/**
 * Uses the same path as `getOwnPosts`; `is_me` and `be_user_id` tell the two requests apart.
 */
export function getPostsOf(userId: string, page: number): Promise<Page<Post>> {
  const body = { is_me: false, be_user_id: userId, content_type_list: WORKS };
  return fetchPosts("/api/v1/newPost/user/list", { ...body, page, size: SIZE });
}

/**
 * Without `reviews`, posts in all three states are requested. With `[2]`, a post that lacks a
 * state gets 2, while a state named by the server is kept. Without `reviews`, a missing state
 * stays undefined.
 */
export async function getOwnPosts(
  page: number,
  reviews?: readonly ReviewState[],
): Promise<Page<Post>> {
  const found = await fetchPosts("/api/v1/newPost/user/list", {
    is_me: true,
    content_type_list: WORKS,
    // Some servers list only approved posts if no state is named.
    review_list: reviews ?? EVERY_STATE,
    page,
    size: SIZE,
  });
  // Some servers don't name the state in the posts.
  const items = found.items.map((post) => ({ ...post, isReview: post.isReview ?? reviews?.[0] }));
  // Replaces the items only; the paging state from `fetchPosts` is passed on.
  return { ...found, items };
}

export function fetchUserLikedPosts(page: number): Promise<Page<Post>> {
  return fetchInteractions("LIKE", page);
}

export function fetchUserFavoritedPosts(page: number): Promise<Page<Post>> {
  return fetchInteractions("FAVORITE", page);
}

export function fetchUserViewHistoryPostsPage(page: number): Promise<Page<Post>> {
  const body = { content_type_list: WORKS, page, size: HISTORY_SIZE };
  return fetchPosts("/api/v1/newPost/view/list", body);
}

function fetchInteractions(action_type: "LIKE" | "FAVORITE", page: number): Promise<Page<Post>> {
  const body = { action_type, content_type_list: WORKS, page, size: SIZE };
  return fetchPosts("/api/v1/newPost/user/interactions/list", body);
}
