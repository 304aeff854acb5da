/*
 * Draws the heart and the number of likes from the shared `commentLikes`, which gets the comment's
 * own `isLiked` and `likes` to work out the count, and leaves the tap to `onLike`.
 */
import { observer } from "mobx-react-lite";
import { formatCount } from "../../ui/format/formatCount";
import { HeartIcon } from "../marks/HeartIcon";
import { MarkButton } from "../marks/MarkButton";
import type { Comment } from "./Comment";
import { commentLikes } from "./commentApi";
import styles from "./CommentLikeButton.module.css";

interface Props {
  comment: Comment;
  onLike: () => void;
}

export const CommentLikeButton = observer(({ comment, onLike }: Props) => {
  const { id, isLiked, likes } = comment;
  const isOn = commentLikes.isOn(id);
  const count = commentLikes.count(id, isLiked, likes);
  return (
    <MarkButton
      label="赞"
      className={styles.like}
      isOn={isOn}
      count={count}
      format={formatAny}
      onTap={onLike}
    >
      <HeartIcon isFilled={isOn} size={18} />
    </MarkButton>
  );
});

/**
 * A count of 0 gives an empty text, so that the heart stands without a number.
 */
const formatAny = (count: number) => (count > 0 ? formatCount(count) : "");
