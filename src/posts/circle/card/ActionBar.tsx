import { observer } from "mobx-react-lite";
import { HeartIcon } from "../../marks/HeartIcon";
import { MarkButton } from "../../marks/MarkButton";
import { StarIcon } from "../../marks/StarIcon";
import type { PostOnShow } from "../../PostOnShow";
import { PostShareSheet } from "../../share/PostShareSheet";
import { formatThousands } from "../../../ui/format/formatThousands";
import { Icon } from "../../../ui/Icon";
import styles from "./ActionBar.module.css";

interface Props {
  shown: PostOnShow;
  onComments: () => void;
}

/** What one can do with a post, each with how many did. */
export const ActionBar = observer(({ shown, onComments }: Props) => {
  const { post, isLiked, likeCount, commentCount, isFavorited, favoriteCount } = shown;
  return (
    <footer className={styles.bar}>
      <MarkButton
        label="分享"
        count={post.shareCount}
        format={formatThousands}
        onTap={() => PostShareSheet.show(post)}
      >
        <Icon name="share" size={20} />
      </MarkButton>
      <MarkButton
        label="赞"
        count={likeCount}
        format={formatThousands}
        isOn={isLiked}
        onTap={shown.toggleLike}
      >
        <HeartIcon isFilled={isLiked} />
      </MarkButton>
      <MarkButton label="评论" count={commentCount} format={formatThousands} onTap={onComments}>
        <Icon name="chat" size={20} />
      </MarkButton>
      <MarkButton
        label="收藏"
        count={favoriteCount}
        format={formatThousands}
        isOn={isFavorited}
        onTap={shown.toggleFavorite}
      >
        <StarIcon isFilled={isFavorited} />
      </MarkButton>
    </footer>
  );
});
