/*
 * Chooses what stands below the cards: the end of the list once there are posts, otherwise a
 * failure, a notice that the list is empty, or placeholder shapes.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { EmptyFeed } from "../../ui/EmptyFeed";
import { ListEnd } from "../../ui/ListEnd";
import { LoadFailed } from "../../ui/NoData";
import type { FeedList } from "./FeedList";
import styles from "./GridStates.module.css";

interface Props {
  list: FeedList;
  empty: ReactNode;
  end: ReactNode;
  endText: string | undefined;
}

/**
 * The order matters. Posts on show hide a failure, and as `failure` stays during another attempt,
 * the shapes don't replace the message then.
 */
export const GridStates = observer(({ list, empty, end, endText }: Props) => {
  const { posts, failure } = list;
  if (posts.items.length > 0) return <ListEnd posts={posts} end={end} endText={endText} />;
  if (failure) return <LoadFailed error={failure} onRetry={() => void list.retry()} />;
  if (posts.isEmpty) return empty ?? <EmptyFeed onReload={() => void list.refresh()} />;
  return <CardShapes />;
});

const CardShapes = () => (
  <div className={styles.shapes} role="progressbar" aria-label="加载中">
    {Array.from({ length: 8 }, (_, index) => (
      <span key={index} />
    ))}
  </div>
);
