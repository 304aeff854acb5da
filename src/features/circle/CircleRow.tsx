import { memo, useRef } from "react";
import type { Post } from "../../posts/Post";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import { PostCard } from "./card/PostCard";
import type { CircleController } from "./CircleController";
import styles from "./CircleFeed.module.css";
import { useEmptyHeight } from "./useEmptyHeight";

/** As high as a usual card, in pixels. */
const USUAL_HEIGHT = 460;

interface Props {
  circle: CircleController;
  post: Post;
  place: CardPlace;
  /** In sight from the start. */
  isFirst: boolean;
}

/** A card's place in the list. Far from what is in sight it stands empty, so that a long list stays light. */
export const CircleRow = memo(({ circle, post, place, isFirst }: Props) => {
  const row = useRef<HTMLDivElement>(null);
  const height = useEmptyHeight(row, isFirst ? undefined : USUAL_HEIGHT);
  return (
    <div ref={row} className={styles.row} style={{ height }}>
      {height === undefined && <PostCard circle={circle} post={post} place={place} />}
    </div>
  );
});
