import { itemsIn } from "../../api/itemsIn";
import { request } from "../../api/request";
import { session } from "../../api/Session";
import { type Page, pageOfSize, pageOfTotal } from "../../kernel/PagedList";
import { readList, RecordReader } from "../../kernel/RecordReader";
import { learnCommentCount } from "../comments/commentCounts";
import { askForMarks } from "../marks/askForMarks";
import { takeFirstPosts } from "./firstPosts";
import { type Post, type PostContentType, readPost } from "../Post";
import { withoutReported } from "../share/reportedPosts";
import { withOwnName } from "../people/withOwnName";
import { SCOPES, streamCall } from "./streamCall";

export type PostOrder = "hot" | "published_at desc";

/** Of one's own posts: 1 approved, 0 waiting, 2 failed. */
export type ReviewState = 0 | 1 | 2;

type Asked = Readonly<Record<string, unknown>> & { page?: number; size: number };

const VIDEOS: readonly PostContentType[] = ["VIDEO"];
const WORKS: readonly PostContentType[] = ["IMAGE_SET", "VIDEO", "IMAGE_TEXT"];
const SIZE = 20;
const VIDEO_FEED_SIZE = 10;
/** So many other posts lie between a post and its next showing in a stream. */
const REPEATS_AFTER = 100;

export function getCirclePosts(order: PostOrder, page: number, size = SIZE): Promise<Page<Post>> {
  return fetchPosts("/api/v1/newPost/tag/post/list", {
    type_list: SCOPES.circle,
    content_type_list: WORKS,
    order_by: order,
    page,
    size,
  });
}

/** What somebody else published. */
export function getPostsOf(
  userId: string,
  page: number,
  contentTypes = WORKS,
): Promise<Page<Post>> {
  const body = { is_me: false, be_user_id: userId, content_type_list: contentTypes };
  return fetchPosts("/api/v1/newPost/user/list", { ...body, page, size: SIZE });
}

/** What the signed-in person published. */
export function getOwnPosts(
  page: number,
  reviews: readonly ReviewState[] = [],
): Promise<Page<Post>> {
  return fetchPosts("/api/v1/newPost/user/list", {
    is_me: true,
    content_type_list: WORKS,
    review_list: reviews.length > 0 ? reviews : undefined,
    page,
    size: SIZE,
  });
}

/** Videos of those whom the signed-in person follows, or of one of them. */
export function fetchFollowedUserPostsPage(
  userId: string | undefined,
  page: number,
): Promise<Page<Post>> {
  const body = { be_user_id: userId, content_type_list: VIDEOS, page, size: VIDEO_FEED_SIZE };
  return fetchPosts("/api/v1/newPost/followed/user/list", body);
}

/** Videos of a city, or of a whole province. */
export function fetchSameCityPostsPage(adcode: string, page: number): Promise<Page<Post>> {
  const body = { adcode, content_type_list: VIDEOS, page, size: VIDEO_FEED_SIZE };
  return fetchPosts("/api/v1/newPost/division/list", body);
}

/** Hot videos, others each time. A tag with few of them ends; one with many begins again. */
export async function fetchPostsByTagStream(tagId?: number): Promise<Page<Post>> {
  const isFirst = tagId === undefined && !session.isAuthenticated;
  const early = isFirst ? withoutReported(await takeFirstPosts()) : [];
  if (early.length > 0) return { items: early, hasMore: true };

  const { path, body } = streamCall(tagId);
  return { ...(await fetchPosts(path, body)), repeatsAfter: REPEATS_AFTER };
}

export function fetchUserLikedPosts(page: number, contentTypes = WORKS): Promise<Page<Post>> {
  return fetchInteractions("LIKE", page, contentTypes);
}

export function fetchUserFavoritedPosts(page: number, contentTypes = WORKS): Promise<Page<Post>> {
  return fetchInteractions("FAVORITE", page, contentTypes);
}

/** What the signed-in person looked at, the latest first. */
export function fetchUserViewHistoryPostsPage(
  page: number,
  contentTypes = WORKS,
): Promise<Page<Post>> {
  const body = { content_type_list: contentTypes, page, size: VIDEO_FEED_SIZE };
  return fetchPosts("/api/v1/newPost/view/list", body);
}

function fetchInteractions(
  action_type: "LIKE" | "FAVORITE",
  page: number,
  contentTypes: readonly PostContentType[],
): Promise<Page<Post>> {
  const body = { action_type, content_type_list: contentTypes, page, size: SIZE };
  return fetchPosts("/api/v1/newPost/user/interactions/list", body);
}

/** Whether there is more is the server's to say: what can't be shown here is left out after that. */
async function fetchPosts(path: string, body: Asked): Promise<Page<Post>> {
  const { page = 1, size } = body;
  const learnMarks = askForMarks();
  const reply = await request("POST", path, { body });
  const records = itemsIn(reply);
  const total = new RecordReader(reply).optionalInteger("total", "total_count");
  const { hasMore } = total
    ? pageOfTotal(records, { page, size, total })
    : pageOfSize(records, size);
  const items = withoutReported(readList(records, readPost)).map(withOwnName);
  learnMarks(items);
  for (const { id, comments } of items) learnCommentCount(id, comments);
  return { items, hasMore };
}
