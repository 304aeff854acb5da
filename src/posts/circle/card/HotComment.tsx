/*
 * Shows a post's highlighted comment as one button that opens it. An author name that is blank
 * after trimming is replaced by a general word for a user.
 */
import { observer } from "mobx-react-lite";
import type { Comment } from "../../comments/Comment";
import { ownProfile } from "../../../services/ownProfile";
import styles from "./HotComment.module.css";

interface Props {
  comment: Comment;
  onOpen: () => void;
}

export const HotComment = observer(({ comment, onOpen }: Props) => {
  // Name and text are taken from what `signed` returns, not from the comment directly.
  const { author, content } = ownProfile.signed(comment);
  return (
    <button type="button" className={styles.comment} onClick={onOpen}>
      <small>热评</small>
      <span>
        <strong>{author.name.trim() || "用户"}</strong>：{content.trim()}
      </span>
    </button>
  );
});
