/*
 * Lays out the like, favourite and comment buttons of one post. The counts and states are read
 * from `post` while drawing, so `observer` can draw the bar anew when an observable one changes; a
 * tap goes back to the same object.
 */
import { observer } from "mobx-react-lite";
import { Icon } from "../../ui/Icon";
import { HeartIcon } from "./HeartIcon";
import { MarkButton } from "./MarkButton";
import styles from "./PostMarks.module.css";
import type { PostOnShow } from "../PostOnShow";
import { StarIcon } from "./StarIcon";

interface Props {
  post: PostOnShow;
  onComments: () => void;
}

/**
 * The toggles are handed over without their object and called as plain functions, so they must
 * work without `this`.
 */
export const PostMarks = observer(({ post, onComments }: Props) => (
  <div className={styles.bar}>
    <MarkButton
      label="赞"
      className={styles.like}
      count={post.likeCount}
      isOn={post.isLiked}
      onTap={post.toggleLike}
    >
      <HeartIcon isFilled={post.isLiked} size={24} />
    </MarkButton>
    <MarkButton
      label="收藏"
      className={styles.keep}
      count={post.favoriteCount}
      isOn={post.isFavorited}
      onTap={post.toggleFavorite}
    >
      <StarIcon isFilled={post.isFavorited} size={24} />
    </MarkButton>
    <MarkButton label="评论" count={post.commentCount} onTap={onComments}>
      <Icon name="chat" />
    </MarkButton>
  </div>
));
