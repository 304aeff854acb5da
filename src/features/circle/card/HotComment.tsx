/*
 * Shows one comment as a single button that calls onOpen. A name of nothing but blanks, such as "
 * ", trims to an empty text and becomes 用户.
 */
import type { Comment } from "../../../posts/comments/Comment";
import styles from "./HotComment.module.css";

interface Props {
  comment: Comment;
  onOpen: () => void;
}

/** What somebody said about the post, and many liked. */
export const HotComment = ({ comment: { author, content }, onOpen }: Props) => (
  <button type="button" className={styles.comment} onClick={onOpen}>
    <small>热评</small>
    <span>
      <strong>{author.name.trim() || "用户"}</strong>：{content.trim()}
    </span>
  </button>
);
