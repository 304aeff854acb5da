import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { formatWaterfallCardStatCount } from "../../ui/format/formatWaterfallCardStatCount";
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

/** What one can do with the post, each with how many did. */
export const PostMarks = observer(({ post, onComments }: Props) => (
  <div className={styles.bar}>
    <Mark
      label="赞"
      colour="#ff3b52"
      count={post.likeCount}
      isOn={post.isLiked}
      onTap={post.toggleLike}
    >
      <HeartIcon isFilled={post.isLiked} size={24} />
    </Mark>
    <Mark
      label="收藏"
      colour="#ffab00"
      count={post.favoriteCount}
      isOn={post.isFavorited}
      onTap={post.toggleFavorite}
    >
      <StarIcon isFilled={post.isFavorited} size={24} />
    </Mark>
    <button type="button" aria-label={`评论 ${post.commentCount}`} onClick={onComments}>
      <Icon name="chat" />
      <span>{formatWaterfallCardStatCount(post.commentCount)}</span>
    </button>
  </div>
));

interface MarkProps {
  label: string;
  colour: string;
  count: number;
  isOn: boolean;
  onTap: () => Promise<void>;
  children: ReactNode;
}

const Mark = ({ colour, ...mark }: MarkProps) => (
  <MarkButton
    {...mark}
    countText={formatWaterfallCardStatCount(mark.count)}
    style={mark.isOn ? { color: colour } : undefined}
  />
);
