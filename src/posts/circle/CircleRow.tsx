import { memo, useRef } from "react";
import type { Post } from "../Post";
import { PostCard } from "./card/PostCard";
import styles from "./CircleFeed.module.css";
import type { CircleList } from "./CircleList";
import { useEmptyHeight } from "./useEmptyHeight";

/** As high as a usual card, in pixels. */
const USUAL_HEIGHT = 460;

interface Props {
  list: CircleList;
  post: Post;
  /** In sight from the start. */
  isFirst: boolean;
}

/** A card's place in the list. Far from what is in sight it stands empty, so that a long list stays light. */
export const CircleRow = memo(({ list, post, isFirst }: Props) => {
  const row = useRef<HTMLDivElement>(null);
  const height = useEmptyHeight(row, isFirst ? undefined : USUAL_HEIGHT);
  return (
    <div ref={row} className={styles.row} style={{ height }}>
      {height === undefined && <PostCard list={list} post={post} />}
    </div>
  );
});
