import { observer } from "mobx-react-lite";
import { useState } from "react";
import { haptics } from "../../platform/haptics";
import { formatWaterfallCardStatCount } from "../../ui/format/formatWaterfallCardStatCount";
import { HeartIcon } from "../marks/HeartIcon";
import type { Comment } from "./Comment";
import { commentLikes } from "./commentApi";
import styles from "./CommentLikeButton.module.css";

interface Props {
  comment: Comment;
  onLike: () => void;
}

export const CommentLikeButton = observer(({ comment, onLike }: Props) => {
  const { id, isLiked, likes } = comment;
  const isOn = commentLikes.isOn(id, isLiked);
  const count = commentLikes.count(id, isLiked, likes);
  const [wasTapped, setTapped] = useState(false);

  function tap() {
    haptics.light();
    setTapped(true);
    onLike();
  }

  return (
    <button
      type="button"
      className={styles.like}
      aria-label={`赞 ${count}`}
      aria-pressed={isOn}
      data-beats={wasTapped && isOn}
      onClick={tap}
    >
      <HeartIcon isFilled={isOn} size={18} />
      <span>{count > 0 && formatWaterfallCardStatCount(count)}</span>
    </button>
  );
});
