/*
 * Renders a post's time, view count and AI mark in one line.
 */
import { type Post, publishDate } from "../../../posts/Post";
import { formatFollowFeedTime } from "../../../ui/format/formatFollowFeedTime";
import { formatViewCount } from "../formatViewCount";
import styles from "./WaterfallDetailMetaInfo.module.css";

/** How authors declare that a work was made by AI. */
const MADE_BY_AI = 0;

export function WaterfallDetailMetaInfo({ item }: { item: Post }) {
  const { publishedAt, secondDiff, viewCount, isAi } = item;
  // An empty result from formatFollowFeedTime falls back to publishDate. The mark needs isAi to be
  // exactly 0, so a missing value shows none.
  return (
    <p className={styles.meta}>
      <span>{formatFollowFeedTime(publishedAt, secondDiff) || publishDate(item)}</span>
      <span>{formatViewCount(viewCount)}次使用</span>
      {isAi === MADE_BY_AI && <span>AI生成</span>}
    </p>
  );
}
