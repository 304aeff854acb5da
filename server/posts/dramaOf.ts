import { NUMBER, readNumber } from "../readNumber";
import type { Post } from "./Post";
import type { Posts, Wanted } from "./Posts";

/** In "《渡口》第2集" and "渡口 第二集". */
const NUMBERED = `[^\\p{L}\\p{N}]*第(${NUMBER})[集话]`;
/** A prologue has its drama's name without a number: "《渡口》楔子". */
const EPISODE = new RegExp(`^(《.+?》|.*?(?=${NUMBERED}))(?:${NUMBERED})?`, "u");
const WHOLE = { page: 1, size: 1000 };

/**
 * A post's drama in the order to watch it: the episodes by their numbers, with what came out before the first
 * of them at the beginning, and all else at the end. Any other post stands alone.
 */
export function dramaOf(post: Post, posts: Posts, wanted: Wanted): readonly Post[] {
  const name = nameIn(post);
  if (name === undefined) return [post];
  const { posts: newest } = posts.find({ ...wanted, authorIds: [post.authorId] }, "newest", WHOLE);
  const parts = newest.toReversed().filter((part) => nameIn(part) === name);
  const first = Math.max(0, parts.findIndex(numberIn));
  return [
    ...parts.slice(0, first),
    ...parts.filter(numberIn).toSorted((a, b) => numberIn(a) - numberIn(b)),
    ...parts.slice(first).filter((part) => !numberIn(part)),
  ];
}

const nameIn = ({ title }: Post) => EPISODE.exec(title)?.[1];
const numberIn = ({ title }: Post) => readNumber(EPISODE.exec(title)?.[3] ?? "");
