import { type Post, REVIEW, SCOPE } from "./Post";

export const isPrivate = ({ review, scope }: Pick<Post, "review" | "scope">) =>
  review !== REVIEW.approved || scope === SCOPE.nowhere;

/**
 * The SQL condition for posts that aren't private. SQLite uses the indexes of these posts only for queries
 * with exactly these conditions.
 */
export const IS_PUBLIC = `review = ${REVIEW.approved} AND scope < ${SCOPE.nowhere}`;
