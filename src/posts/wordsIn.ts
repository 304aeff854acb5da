import { readArticle } from "./article";
import type { Post } from "./Post";

/** A post's description, without the addresses of pictures that a long article's description holds. */
export const wordsIn = ({ description, isLongArticle }: Post): string =>
  (isLongArticle ? readArticle(description).text : description).trim();
