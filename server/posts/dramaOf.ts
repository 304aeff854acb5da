import { NUMBER, readNumber } from "../readNumber";
import type { Post } from "./Post";
import type { Posts, TitledPost, Wanted } from "./Posts";

/** Matches the episode number in titles such as "《渡口》第2集" and "渡口 第二集". */
const NUMBERED = `[^\\p{L}\\p{N}]*第(${NUMBER})[集话]`;
/** Finds the drama's name and the episode number in a title. Prologues such as "《渡口》楔子" have no number. */
const EPISODE = new RegExp(
  `^(《.+?》|.*?(?<![^\\p{L}\\p{N}])(?=${NUMBERED}))(?:${NUMBERED})?`,
  "u",
);
const MOST_PARTS = 1000;

/**
 * The ids of a drama's posts in the order to watch them: those published before any episode, the episodes by
 * number, then the rest.
 */
export function dramaOf(post: Post, posts: Posts, wanted: Wanted): string[] {
  const name = nameIn(post);
  if (name === undefined) return [post.id];
  const newest = posts.titles({ ...wanted, authorIds: [post.authorId] }, MOST_PARTS);
  const parts = newest
    .toReversed()
    // `startsWith` is quick, and leaves few titles to the slow pattern.
    .filter((part) => part.title.startsWith(name) && nameIn(part) === name);
  const first = Math.max(0, parts.findIndex(numberIn));
  return [
    ...parts.slice(0, first),
    ...parts.filter(numberIn).toSorted((a, b) => numberIn(a) - numberIn(b)),
    ...parts.slice(first).filter((part) => !numberIn(part)),
  ].map(({ id }) => id);
}

const nameIn = ({ title }: TitledPost) => EPISODE.exec(title)?.[1];
const numberIn = ({ title }: TitledPost) => readNumber(EPISODE.exec(title)?.[3] ?? "");
