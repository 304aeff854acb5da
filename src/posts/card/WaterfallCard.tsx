import { memo, useRef } from "react";
import { CustomAvatar } from "../../media/CustomAvatar";
import { PlainImage } from "../../media/PlainImage";
import { AnalyticsVideoBoxCard, type CardPlace } from "../../services/analytics/PostCardAnalytics";
import { formatFollowFeedTime } from "../../ui/format/formatFollowFeedTime";
import { formatWaterfallCardStatCount } from "../../ui/format/formatWaterfallCardStatCount";
import { CircleSelectionBadge } from "../../ui/CircleSelectionBadge";
import { Icon } from "../../ui/Icon";
import { UsernameText } from "../../ui/UsernameText";
import { coverOf, isVideo, type Post } from "../Post";
import { LikeButton } from "./LikeButton";
import { titleOf } from "./titleOf";
import { analysed, useExposure } from "./useExposure";
import styles from "./WaterfallCard.module.css";

interface Props {
  item: Post;
  onOpen: (item: Post) => void;
  /** Where its views and taps are counted; without one they aren't. */
  place?: CardPlace;
  showPublishTime?: boolean;
  showViewCount?: boolean;
  /** Given while several posts are being chosen: a tap then chooses, and likes nothing. */
  isSelected?: boolean;
}

/**
 * A post in the home feed, and in all lists that look like it. It has as few elements as can be: long
 * lists make and drop many of them while a finger moves.
 */
export const WaterfallCard = memo((props: Props) => {
  const { item, place, isSelected, showPublishTime, showViewCount } = props;
  const card = useRef<HTMLElement>(null);
  useExposure(card, item, place);
  const title = titleOf(item);
  const { author } = item;

  function open() {
    if (place) AnalyticsVideoBoxCard.trackClick(analysed(item), place);
    props.onOpen(item);
  }

  return (
    <article
      ref={card}
      className={styles.card}
      data-video={isVideo(item) && isSelected === undefined}
    >
      <button
        type="button"
        className={styles.cover}
        aria-label={title || author.name}
        aria-pressed={isSelected}
        onClick={open}
      >
        <PlainImage url={coverOf(item)} fallback={<BrokenCover />} />
      </button>
      {item.isLongArticle && <span className={styles.article}>长文</span>}
      {item.isAi === 0 && !item.isLongArticle && <span className={styles.generated}>AI生成</span>}
      {isSelected !== undefined && (
        <span className={styles.selection}>
          <CircleSelectionBadge selected={isSelected} />
        </span>
      )}
      {title && <p className={styles.title}>{title}</p>}
      <div className={styles.author}>
        <PlainImage
          url={author.avatarUrl}
          fallback={<CustomAvatar url="" name={author.name} size={20} />}
        />
        {showPublishTime ? (
          <span>
            <UsernameText name={author.name} />
            <time>{formatFollowFeedTime(item.publishedAt, item.secondDiff)}</time>
          </span>
        ) : (
          <UsernameText name={author.name} />
        )}
        {showViewCount && (
          <span className={styles.count}>
            <Icon name="eye" size={14} />
            {formatWaterfallCardStatCount(item.viewCount)}
          </span>
        )}
        {isSelected === undefined && <LikeButton item={item} place={place} />}
      </div>
    </article>
  );
});

const BrokenCover = () => (
  <span className={styles.broken}>
    <Icon name="picture" size={40} />
    图片加载失败
  </span>
);
