import { dramaOf } from "./dramaOf";
import type { Post } from "./Post";
import type { Posts, Wanted } from "./Posts";
import { leastSeenFirst } from "./PostStream";

const CONSIDERED = { page: 1, size: 60 };
const GIVEN = 20;

/**
 * Posts to show after this one: first the later parts of its drama, then hot posts, roughly by how many tags
 * they share with it.
 */
export function relatedPosts(posts: Posts, post: Post, wanted: Wanted): Post[] {
  const next = posts.find({ ...wanted, after: post.id }, "hot", CONSIDERED).posts;
  const hottest = next.length < GIVEN ? posts.find(wanted, "hot", CONSIDERED).posts : [];
  const found = new Map([...next, ...hottest].map((each) => [each.id, each]));
  found.delete(post.id);

  const shared = ({ tagIds }: Post) => tagIds.filter((id) => post.tagIds.includes(id)).length;
  const related = [...found.values()].toSorted((a, b) => shared(b) - shared(a));
  return withDramas(posts, post, leastSeenFirst(related, [post]), wanted);
}

/** Adds each episode with its whole drama, so that no other post comes between the episodes. */
function withDramas(posts: Posts, post: Post, related: readonly Post[], wanted: Wanted): Post[] {
  const given = new Map<string, Post>();
  const add = (each: Post) => {
    for (const part of dramaOf(each, posts, wanted)) given.set(part.id, part);
  };
  add(post);
  const watched = [...given.keys()].indexOf(post.id) + 1;
  for (const each of related) if (!given.has(each.id) && given.size - watched < GIVEN) add(each);
  return [...given.values()].slice(watched);
}
