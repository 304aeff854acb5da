/*
 * Shows a post as a card in the running app, by filling `CardView` with images, counts and
 * handlers. It reports when the card is seen or opened, and it gets the state of likes from the
 * shared store. While posts are being selected, a selection badge takes the place of the like
 * button.
 */
import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { CustomAvatar } from "../../media/CustomAvatar";
import { PlainImage } from "../../media/PlainImage";
import { AnalyticsVideoBoxCard, type CardPlace } from "../../services/analytics/PostCardAnalytics";
import { ownProfile } from "../../services/ownProfile";
import { formatFollowFeedTime } from "../../ui/format/formatFollowFeedTime";
import { formatCount } from "../../ui/format/formatCount";
import { CircleSelectionBadge } from "../../ui/CircleSelectionBadge";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Icon } from "../../ui/Icon";
import { likes, toggleLikePost } from "../marks/interactions";
import { coverOf, type Post } from "../Post";
import { CardView } from "./CardView";
import { LikeView } from "./LikeView";
import { coverSize, FACE_SIZE } from "./shownSizes";
import { analysed, useExposure } from "./useExposure";
import styles from "./WaterfallCard.module.css";

interface Props {
  item: Post;
  /** Shown instead of the post's own title. */
  title?: string;
  onOpen: (item: Post) => void;
  /**
   * Without a place, neither exposure nor clicks are reported.
   */
  place?: CardPlace;
  showPublishTime?: boolean;
  showViewCount?: boolean;
  /**
   * On by default, so a list without likes must pass false.
   */
  canLike?: boolean;
  /** Set only while the person selects posts. */
  isSelected?: boolean;
}

export const WaterfallCard = observer((props: Props) => {
  const { item, place, isSelected, showPublishTime, showViewCount, canLike = true } = props;
  // The signed copy is only for display. Opening, liking, the cover and the analytics use the
  // original `item`.
  const signed = ownProfile.signed(item);
  const { author } = signed;
  // `CardView` attaches this to its article element, which `useExposure` then watches.
  const card = useRef<HTMLElement>(null);
  useExposure(card, item, place);

  // The click is reported before `onOpen` runs, so that it is recorded even if opening the post
  // removes this card.
  function open() {
    if (place) AnalyticsVideoBoxCard.trackClick(analysed(item), place);
    props.onOpen(item);
  }

  // False still means that selection is going on: the card then shows an unselected badge and no
  // like button. Testing for truth instead would treat unselected cards as ordinary ones.
  const isBeingChosen = isSelected !== undefined;
  return (
    <CardView
      ref={card}
      item={{ ...signed, title: props.title ?? item.title }}
      onOpen={open}
      isSelected={isSelected}
      badge={isBeingChosen && <CircleSelectionBadge selected={isSelected} />}
      cover={<PlainImage url={coverOf(item)} shown={coverSize()} fallback={<BrokenCover />} />}
      avatar={
        <PlainImage
          url={author.avatarUrl}
          shown={FACE_SIZE}
          fallback={<CustomAvatar url="" name={author.name} size={20} />}
        />
      }
      time={showPublishTime && <time>{formatFollowFeedTime(item.publishedAt)}</time>}
      counts={
        <>
          {showViewCount && (
            <span className={styles.count}>
              <Icon name="eye" size={14} />
              {formatCount(item.viewCount)}
            </span>
          )}
          {canLike && !isBeingChosen && <LikeButton item={item} place={place} />}
        </>
      }
    />
  );
});

/**
 * Takes the place of the cover when `PlainImage` falls back.
 */
const BrokenCover = () => (
  <span className={styles.broken}>
    <Icon name="picture" size={40} />
    图片加载失败
  </span>
);

interface LikeProps {
  item: Post;
  place: CardPlace | undefined;
}

/**
 * An observer of its own, so that a change in `likes` redraws this button and not the whole card.
 */
const LikeButton = observer(({ item, place }: LikeProps) => {
  async function toggle() {
    // The promise is discarded by `onTap`, so a failed request must be caught here, where it
    // becomes a message.
    try {
      await toggleLikePost(item, place);
    } catch {
      CustomSnackBar.showCenterToast("操作失败，请检查网络");
    }
  }

  return (
    <LikeView
      count={likes.count(item.id, item.isLiked, item.likes)}
      isLiked={likes.isOn(item.id)}
      onTap={() => void toggle()}
    />
  );
});
