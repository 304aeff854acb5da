/*
 * Chooses what stands below the cards of a feed or in their place. With posts there is a footer
 * for loading more; without them it is a failure, an empty notice or placeholder shapes, in that
 * order. As observers, both components follow the state of the list by themselves.
 */
import { observer } from "mobx-react-lite";
import type { ReactNode } from "react";
import { messageOf } from "../../../api/ApiError";
import { LoadFailed } from "../../../ui/NoData";
import { Spinner } from "../../../ui/Spinner";
import type { FeedList } from "../FeedList";
import { EmptyFeed } from "./EmptyFeed";
import styles from "./GridStates.module.css";

interface Props {
  list: FeedList;
  empty: ReactNode;
  end: ReactNode;
}

/** What a list says below its posts, or in place of them. */
export const GridStates = observer(({ list, empty, end }: Props) => {
  const { posts, failure } = list;
  // Comes before the check of `failure`, so a refresh that fails does not replace cards that are
  // already there.
  if (posts.items.length > 0) return <ListEnd list={list} end={end} />;
  if (failure)
    return (
      <LoadFailed
        text={messageOf(failure)}
        picture={list.isOffline ? "offline" : "empty"}
        onRetry={() => void list.retry()}
      />
    );
  // `??` falls back for null as well as undefined; an empty string from the caller is kept.
  if (posts.isEmpty) return empty ?? <EmptyFeed onReload={() => void list.refresh()} />;
  return <CardShapes />;
});

const ListEnd = observer(({ list: { posts }, end }: Pick<Props, "list" | "end">) => {
  if (posts.state === "loadMoreFailed")
    return (
      <button type="button" className={styles.retry} onClick={() => void posts.retry()}>
        加载失败，点击重试
      </button>
    );
  if (posts.isLoadingMore)
    return (
      <p className={styles.more}>
        <Spinner size={18} />
      </p>
    );
  if (posts.hasEnded) return end ?? <p className={styles.end}>没有更多内容了</p>;
  // Has the same class as the spinner's row, so the row stays between two loads.
  return <p className={styles.more} />;
});

/** Stand where the first cards will be, when they take their time. */
const CardShapes = () => (
  <div className={styles.shapes} role="progressbar" aria-label="加载中">
    {Array.from({ length: 8 }, (_, index) => (
      <span key={index} />
    ))}
  </div>
);
