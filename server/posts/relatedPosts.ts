import { dramaOf } from "./dramaOf";
import type { Post } from "./Post";
import type { Posts, Wanted } from "./Posts";
import { leastSeenFirst } from "./PostStream";

const CONSIDERED = { page: 1, size: 60 };
const ENOUGH = 20;
/** Longer dramas go on when the app asks for what follows the last of these. */
const MOST = 100;

/**
 * Posts to show after this one: first the later parts of its drama, then hot posts, roughly by how many tags
 * they share with it.
 */
export function relatedPosts(posts: Posts, post: Post, wanted: Wanted): Post[] {
  const next = posts.find({ ...wanted, after: post.id }, "hot", CONSIDERED).posts;
  const hottest = next.length < ENOUGH ? posts.find(wanted, "hot", CONSIDERED).posts : [];
  const found = new Map([...next, ...hottest].map((each) => [each.id, each]));
  found.delete(post.id);

  const shared = ({ tagIds }: Post) => tagIds.filter((id) => post.tagIds.includes(id)).length;
  const related = [...found.values()].toSorted((a, b) => shared(b) - shared(a));
  const ids = withDramas(posts, post, leastSeenFirst(related, [post]), wanted).slice(0, MOST);
  return posts.find({ ...wanted, ids }, "given", { page: 1, size: MOST }).posts;
}

/** Adds each episode with its whole drama, so that no other post comes between the episodes. */
function withDramas(posts: Posts, post: Post, related: readonly Post[], wanted: Wanted): string[] {
  const given = new Set<string>();
  const add = (each: Post) => {
    for (const id of dramaOf(each, posts, wanted)) given.add(id);
  };
  add(post);
  const watched = [...given].indexOf(post.id) + 1;
  for (const each of related) if (!given.has(each.id) && given.size - watched < ENOUGH) add(each);
  return [...given].slice(watched);
}
