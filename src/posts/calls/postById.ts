import { ApiError, passIfGone } from "../../api/ApiError";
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
import { getOwnPosts } from "./works";
import { withoutReported } from "../reportedPosts";
import { withOwnName } from "../people/withOwnName";

const FRESH_MS = 5000;

const recent = new Map<string, Promise<Post>>();
session.onPersonChange(() => recent.clear());
// Forgets the loaded posts when somebody is blocked, since a post may quote that person's comment.
lostPeople.listen(() => recent.clear());
markedPosts.listen(({ post }) => forgetPost(post.id));

/** Rejects if the person has reported the post on this phone. */
export async function getPostById(postId: string): Promise<Post> {
  const [post] = withoutReported([await (recent.get(postId) ?? keep(postId, fetchPost(postId)))]);
  if (!post) throw new ApiError("帖子不存在或已删除");
  return post;
}

/** Loads videos that are related to a post. */
export async function getInfoList(postId: string): Promise<Post[]> {
  const body = { post_id: postId, content_type_list: ["VIDEO"] };
  const learnMarks = askForMarks();
  const reply = await request("POST", "/api/v1/newPost/info/list", { body });
  const posts = withoutReported(readList(itemsIn(reply), readPost));
  learnMarks(posts);
  for (const post of posts) void keep(post.id, Promise.resolve(post));
  return posts;
}

/** To be called after a change to a post, so that the next `getPostById` loads it anew. */
export function forgetPost(postId: string): void {
  recent.delete(postId);
}

async function fetchPost(postId: string): Promise<Post> {
  const first = await takePrefetchedPost(postId);
  if (first) return withOwnName(first);
  const { path, body } = postCall(postId);
  const learnMarks = askForMarks();
  const reply = await request("POST", path, { body }).catch(passIfGone);
  try {
    const post = withOwnName(readPost(new RecordReader(reply)));
    learnMarks([post]);
    return post;
  } catch {
    const unseen = session.isAuthenticated && (await findUnseen(postId));
    if (unseen) return unseen;
    // Some servers answer without a post in place of a 404.
    throw new ApiError("帖子不存在或已删除", 404, { reply });
  }
}

/** Some servers only list a post for its author, and open it for nobody, until it has passed its review. */
async function findUnseen(postId: string): Promise<Post | undefined> {
  const lists = await Promise.all([getOwnPosts(1, [0]), getOwnPosts(1, [2])]);
  return lists.flatMap(({ items }) => items).find(({ id }) => id === postId);
}

function keep(postId: string, post: Promise<Post>): Promise<Post> {
  const forget = () => {
    if (recent.get(postId) === post) recent.delete(postId);
  };
  recent.set(postId, post);
  // A post under review isn't reused, since its review may end at any moment.
  post.then((found) => (isPublished(found) ? setTimeout(forget, FRESH_MS) : forget()), forget);
  return post;
}
