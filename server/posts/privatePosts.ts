import { type Post, REVIEW, SCOPE } from "./Post";

/** Whether only its author sees the post: one that isn't approved, or shows nowhere. */
export const isPrivate = ({ review, scope }: Pick<Post, "review" | "scope">) =>
  review !== REVIEW.approved || scope === SCOPE.nowhere;

/** All others. Queries must say it in these words for the indexes to serve them. */
export const IS_PUBLIC = `review = ${REVIEW.approved} AND scope < ${SCOPE.nowhere}`;
