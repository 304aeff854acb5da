import { ApiError } from "../../api/ApiError";
import { request } from "../../api/request";
import { session } from "../../api/Session";
import { readList, RecordReader } from "../../kernel/RecordReader";
import { itemsIn } from "../../api/itemsIn";
import { askForMarks } from "../marks/askForMarks";
import { markedPosts } from "../marks/interactions";
import { lostPeople } from "../people/lostPeople";
import { isPublished, type Post, readPost } from "../Post";
import { takePrefetchedPost } from "./prefetchedPost";
import { postCall } from "./postCall";
import { withoutReported } from "../reportedPosts";
import { withOwnName } from "../people/withOwnName";

/** The pages that open one after the other for a post all ask for it. */
const FRESH_MS = 5000;

/** Posts on their way, and those that have just arrived. */
const recent = new Map<string, Promise<Post>>();
session.onPersonChange(() => recent.clear());
// They may quote somebody.
lostPeople.listen(() => recent.clear());
markedPosts.listen(({ post }) => forgetPost(post.id));

/** A post that was reported here counts as gone. */
export async function getPostById(postId: string): Promise<Post> {
  const [post] = withoutReported([await (recent.get(postId) ?? keep(postId, fetchPost(postId)))]);
  if (!post) throw new ApiError("帖子不存在或已删除");
  return post;
}

/** Videos that go well after this post. */
export async function getInfoList(postId: string): Promise<Post[]> {
  const body = { post_id: postId, content_type_list: ["VIDEO"] };
  const learnMarks = askForMarks();
  const reply = await request("POST", "/api/v1/newPost/info/list", { body });
  const posts = withoutReported(readList(itemsIn(reply), readPost));
  learnMarks(posts);
  for (const post of posts) void keep(post.id, Promise.resolve(post));
  return posts;
}

/** For a post that was changed here: the next to ask gets the new state. */
export function forgetPost(postId: string): void {
  recent.delete(postId);
}

async function fetchPost(postId: string): Promise<Post> {
  const first = await takePrefetchedPost(postId);
  if (first) return withOwnName(first);
  const { path, body } = postCall(postId);
  const learnMarks = askForMarks();
  const reply = await request("POST", path, { body });
  try {
    const post = withOwnName(readPost(new RecordReader(reply)));
    learnMarks([post]);
    return post;
  } catch {
    throw new ApiError("帖子不存在或已删除");
  }
}

function keep(postId: string, post: Promise<Post>): Promise<Post> {
  const forget = () => {
    if (recent.get(postId) === post) recent.delete(postId);
  };
  recent.set(postId, post);
  // A review may end at any moment.
  post.then((found) => (isPublished(found) ? setTimeout(forget, FRESH_MS) : forget()), forget);
  return post;
}
