/*
 * Loads pages of posts for several feeds. The calls for single feeds build a path and a body and
 * leave the rest to `fetchPosts`, which reads the records, drops reported posts, and passes marks
 * and comment counts on to shared stores. A guest's first page may come from posts that were
 * fetched ahead.
 */
import { itemsIn } from "../../api/itemsIn";
import { request } from "../../api/request";
import { session } from "../../api/Session";
import { type Page, pageOfSize, pageOfTotal } from "../../kernel/PagedList";
import { readList, RecordReader } from "../../kernel/RecordReader";
import { learnCommentCount } from "../comments/commentCounts";
import { askForMarks } from "../marks/askForMarks";
import { takePrefetchedPosts } from "./prefetchedPosts";
import { type Post, type PostContentType, readPost } from "../Post";
import { withoutReported } from "../reportedPosts";
import { withOwnName } from "../people/withOwnName";
import { streamCall } from "./streamCall";

type Asked = Readonly<Record<string, unknown>> & { page?: number; size: number };

const VIDEOS: readonly PostContentType[] = ["VIDEO"];
const VIDEO_FEED_SIZE = 10;
/** An endless list may show a post again after this many others. */
const REPEATS_AFTER = 100;

export function fetchFollowedUserPostsPage(
  userId: string | undefined,
  page: number,
): Promise<Page<Post>> {
  const body = { be_user_id: userId, content_type_list: VIDEOS, page, size: VIDEO_FEED_SIZE };
  return fetchPosts("/api/v1/newPost/followed/user/list", body);
}

/** The `adcode` of a province stands for all its cities. */
export function fetchSameCityPostsPage(adcode: string, page: number): Promise<Page<Post>> {
  const body = { adcode, content_type_list: VIDEOS, page, size: VIDEO_FEED_SIZE };
  // Without a total, a single record is enough to expect more, so a page of 3 out of 10 doesn't
  // end the list but an empty one does.
  return fetchPosts("/api/v1/newPost/division/list", body, 1);
}

export async function fetchPostsByTagStream(tagId?: number): Promise<Page<Post>> {
  // Prefetched posts serve only a guest's stream without a tag.
  const isFirst = tagId === undefined && !session.isAuthenticated;
  const early = isFirst ? withoutReported(await takePrefetchedPosts()) : [];
  // If none are left after the filter, the request below is made as usual.
  if (early.length > 0) return { items: early, hasMore: true };

  const { path, body } = streamCall(tagId);
  // The stream has no end, whatever `fetchPosts` concluded from the number of records.
  return { ...(await fetchPosts(path, body)), hasMore: true, repeatsAfter: REPEATS_AFTER };
}

/** If the server tells no total, a page with fewer than `promising` records counts as the last one. */
export async function fetchPosts(
  path: string,
  body: Asked,
  promising = body.size,
): Promise<Page<Post>> {
  const { page = 1, size } = body;
  const learnMarks = askForMarks();
  const reply = await request("POST", path, { body });
  const records = itemsIn(reply);
  const total = new RecordReader(reply).optionalInteger("total", "total_count");
  // A total of 0 is treated like a missing one.
  const { hasMore } = total
    ? pageOfTotal(records, { page, size, total })
    : pageOfSize(records, promising);
  // Filtering must not affect `hasMore`, which counts the raw records: with a size of 2 and one
  // reported post, the page is still full.
  const items = withoutReported(readList(records, readPost)).map(withOwnName);
  learnMarks(items);
  for (const { id, comments } of items) learnCommentCount(id, comments);
  return { items, hasMore };
}
