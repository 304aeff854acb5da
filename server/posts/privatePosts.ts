import { type Post, REVIEW, SCOPE } from "./Post";

/** Whether only the author sees the post, as it isn't approved or has the scope "nowhere". */
export const isPrivate = ({ review, scope }: Pick<Post, "review" | "scope">) =>
  review !== REVIEW.approved || scope === SCOPE.nowhere;

/**
 * The condition for all other posts. SQLite uses the indexes only for queries that contain exactly these
 * words.
 */
export const IS_PUBLIC = `review = ${REVIEW.approved} AND scope < ${SCOPE.nowhere}`;
