/*
 * Stacks the like, favorite, comment and share buttons beside a video. Likes, favorites and the
 * comment count are read from the item's PostOnShow, so they change along with the other views of
 * that post; the share count and the shared mark come from the post itself. Opening the comments
 * is left to the caller, while sharing opens its own sheet.
 */
import { observer } from "mobx-react-lite";
import { FillableIcon } from "../../../posts/marks/FillableIcon";
import { HeartIcon } from "../../../posts/marks/HeartIcon";
import { MarkButton } from "../../../posts/marks/MarkButton";
import { PostShareSheet } from "../../../posts/share/PostShareSheet";
import { StarIcon } from "../../../posts/marks/StarIcon";
import { formatCount } from "../../../ui/format/formatCount";
import type { VideoItemController } from "../VideoItemController";
import styles from "./RightActionsBar.module.css";

/**
 * SVG path data, drawn filled by FillableIcon. Both shapes are shown at the same size as the heart
 * and the star.
 */
const COMMENT =
  "M12 3.5c-5 0-9 3.3-9 7.4 0 2.4 1.4 4.6 3.6 5.9L6 20.5l4.2-2.4c.6.1 1.2.1 1.8.1 5 0 9-3.3 9-7.3s-4-7.4-9-7.4Z";
const SHARE = "M13.5 4.5v4.2C7 9.5 4 13.6 3 19c2.6-3.6 5.8-5.2 10.5-5.2v4.4L21 11.3Z";

interface Props {
  item: VideoItemController;
  onComments: () => void;
}

/**
 * The toggles are handed over as bare functions, so PostOnShow has to keep them bound to itself.
 * The comment button's label holds the plain count, while the visible text goes through
 * formatCount.
 */
export const RightActionsBar = observer(({ item, onComments }: Props) => {
  const { shown, post } = item;
  const { commentCount } = shown;
  return (
    <div className={styles.bar}>
      <MarkButton
        label="赞"
        className={styles.like}
        feel="medium"
        isOn={shown.isLiked}
        count={shown.likeCount}
        onTap={shown.toggleLike}
      >
        <HeartIcon isFilled size={34} />
      </MarkButton>
      <MarkButton
        label="收藏"
        className={styles.keep}
        isOn={shown.isFavorited}
        count={shown.favoriteCount}
        onTap={shown.toggleFavorite}
      >
        <StarIcon isFilled size={34} />
      </MarkButton>
      <button type="button" aria-label={`评论 ${commentCount}`} onClick={onComments}>
        <FillableIcon outline={COMMENT} isFilled size={34} />
        <span>{formatCount(commentCount)}</span>
      </button>
      <button
        type="button"
        className={styles.share}
        data-shared={post.isShared}
        aria-label="分享"
        onClick={() => void PostShareSheet.show(post)}
      >
        <FillableIcon outline={SHARE} isFilled size={34} />
        <span>{formatCount(post.shareCount)}</span>
      </button>
    </div>
  );
});
