import { now } from "../../kernel/clock";
import type { Post } from "../../posts/Post";
import { formatAge } from "../../ui/format/formatAge";

/** How long ago the post was made, in days also when that is long ago. */
export const ageOf = ({ publishedAt }: Pick<Post, "publishedAt">): string =>
  formatAge(publishedAt ? (now() - publishedAt.getTime()) / 1000 : 0);
