import { observer } from "mobx-react-lite";
import { useRef } from "react";
import { CustomAvatar } from "../../media/CustomAvatar";
import { PlainImage } from "../../media/PlainImage";
import { AnalyticsVideoBoxCard, type CardPlace } from "../../services/analytics/PostCardAnalytics";
import { ownProfile } from "../../services/ownProfile";
import { formatFollowFeedTime } from "../../ui/format/formatFollowFeedTime";
import { formatCount } from "../../ui/format/formatCount";
import { CircleSelectionBadge } from "../../ui/CircleSelectionBadge";
import { Icon } from "../../ui/Icon";
import { coverOf, type Post } from "../Post";
import { CardView } from "./CardView";
import { LikeButton } from "./LikeButton";
import { coverSize, FACE_SIZE } from "./shownSizes";
import { analysed, useExposure } from "./useExposure";
import styles from "./WaterfallCard.module.css";

interface Props {
  item: Post;
  onOpen: (item: Post) => void;
  /** Where its views and taps are counted; without one they aren't. */
  place?: CardPlace;
  showPublishTime?: boolean;
  showViewCount?: boolean;
  /** False for one's own works, where likes are for others to give. */
  canLike?: boolean;
  /** Given while several posts are being chosen: a tap then chooses, and likes nothing. */
  isSelected?: boolean;
}

/** A post in the home feed, and in all lists that look like it. */
export const WaterfallCard = observer((props: Props) => {
  const { item, place, isSelected, showPublishTime, showViewCount, canLike = true } = props;
  const signed = ownProfile.signed(item);
  const { author } = signed;
  const card = useRef<HTMLElement>(null);
  useExposure(card, item, place);

  function open() {
    if (place) AnalyticsVideoBoxCard.trackClick(analysed(item), place);
    props.onOpen(item);
  }

  const isBeingChosen = isSelected !== undefined;
  return (
    <CardView
      ref={card}
      item={signed}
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

const BrokenCover = () => (
  <span className={styles.broken}>
    <Icon name="picture" size={40} />
    图片加载失败
  </span>
);
