/*
 * Draws the row of marks at the foot of a card: share, like, comment and favourite, each with its
 * count. Apart from the share count, which comes from the post, the numbers and states are read
 * from `shown`. A tap on like or favourite goes straight to `shown`, while comments are left to
 * the card.
 */
import type { ComponentProps } from "react";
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
  /**
   * Its toggles are passed on as bare functions, so they must work without being called on
   * `shown`.
   */
  shown: PostOnShow;
  onComments: () => void;
}

export const ActionBar = observer(({ shown, onComments }: Props) => {
  const { post, isLiked, likeCount, commentCount, isFavorited, favoriteCount } = shown;
  return (
    <footer className={styles.bar}>
      <CardMark label="分享" count={post.shareCount} onTap={() => PostShareSheet.show(post)}>
        <Icon name="share" size={20} />
      </CardMark>
      <CardMark label="赞" count={likeCount} isOn={isLiked} onTap={shown.toggleLike}>
        <HeartIcon isFilled={isLiked} />
      </CardMark>
      <CardMark label="评论" count={commentCount} onTap={onComments}>
        <Icon name="chat" size={20} />
      </CardMark>
      <CardMark label="收藏" count={favoriteCount} isOn={isFavorited} onTap={shown.toggleFavorite}>
        <StarIcon isFilled={isFavorited} />
      </CardMark>
    </footer>
  );
});

/**
 * The format stands before the spread, so a mark that passes a `format` of its own would override
 * it.
 */
const CardMark = (props: ComponentProps<typeof MarkButton>) => (
  <MarkButton format={formatThousands} {...props} />
);
