import { NUMBER, readNumber } from "../readNumber";
import type { Post } from "./Post";
import type { Posts, Wanted } from "./Posts";

/** Matches the episode number in titles such as "《渡口》第2集" and "渡口 第二集". */
const NUMBERED = `[^\\p{L}\\p{N}]*第(${NUMBER})[集话]`;
/** Finds the drama's name and the episode number in a title. Prologues such as "《渡口》楔子" have no number. */
const EPISODE = new RegExp(
  `^(《.+?》|.*?(?<![^\\p{L}\\p{N}])(?=${NUMBERED}))(?:${NUMBERED})?`,
  "u",
);
const WHOLE = { page: 1, size: 1000 };

/**
 * The posts of a drama in the order to watch them: those published before any episode, the episodes by
 * number, then the rest.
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
