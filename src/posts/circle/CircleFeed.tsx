import { observer } from "mobx-react-lite";
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { exposeSession } from "../card/useExposure";
import { AnalyticsCirclePostCard } from "../../services/analytics/PostCardAnalytics";
import { Approach } from "../../ui/Approach";
import { EmptyFeed } from "../../ui/EmptyFeed";
import { ListEnd } from "../../ui/ListEnd";
import { LoadFailed } from "../../ui/NoData";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { returnToTop } from "../../ui/returnToTop";
import { useStill } from "../../ui/useStill";
import styles from "./CircleFeed.module.css";
import type { CircleList } from "./CircleList";
import { CircleRow } from "./CircleRow";
import { watchVideos } from "./watchVideos";

/** So many cards fill the tallest phone. */
const FIRST_CARDS = 3;

interface Props {
  list: CircleList;
  label: string;
  /** A hidden one keeps its place. */
  isHidden?: boolean;
  /** Whether it is the list to look at, and nothing lies over it. */
  isOnShow: boolean;
  /** Scrolls along above the cards. */
  header?: ReactNode;
  /** In place of the usual words when there are no posts. */
  empty?: ReactNode;
  endText?: string;
}

/** A list as the circle shows it, card below card. */
export const CircleFeed = observer((props: Props) => {
  const { list, label, isHidden = false, isOnShow, header, empty, endText } = props;
  const { posts, place, player } = list;
  const scroller = useRef<HTMLDivElement>(null);
  const [pull] = useState(() => new PullToRefresh(() => list.refresh()));
  const items = useStill(posts.items, pull.isRunning);

  const isBare = items.length === 0;

  // What comes next is read from its top.
  useLayoutEffect(() => {
    if (isBare) scroller.current!.scrollTop = 0;
  }, [isBare]);
  useEffect(() => list.returns.listen(() => returnToTop(scroller.current!)), [list]);
  useEffect(() => () => AnalyticsCirclePostCard.clearExposeSession(exposeSession(place)), [place]);
  useEffect(() => {
    if (!isOnShow) return;
    void list.show();
    const find = (postId: string | undefined) => list.posts.items.find(({ id }) => id === postId);
    const endings = [
      player.enter(list),
      watchVideos(
        scroller.current!,
        () => player.post?.id,
        (postId) => player.show(find(postId)),
      ),
    ];
    return () => endings.forEach((end) => end());
  }, [list, player, isOnShow]);

  return (
    <div
      ref={scroller}
      className={styles.feed}
      role="feed"
      aria-label={label}
      aria-busy={posts.isLoading}
      hidden={isHidden}
      onScroll={({ currentTarget }) => (list.scrollTop = currentTarget.scrollTop)}
    >
      <PullSpace pull={pull} isRefreshing={list.isRefreshing} scroller={scroller}>
        {header}
        {items.map((post, index) => (
          <CircleRow key={post.id} list={list} post={post} isFirst={index < FIRST_CARDS} />
        ))}
        {posts.canLoadMore && (
          <Approach key={items.length} reach="250vh" onSeen={() => void posts.loadMore()} />
        )}
        <FeedState list={list} empty={empty} endText={endText} />
      </PullSpace>
    </div>
  );
});

type StateProps = Pick<Props, "list" | "empty" | "endText">;

/** What the list says below its posts, or in place of them. */
const FeedState = observer(({ list, empty, endText = "没有更多了" }: StateProps) => {
  const { posts } = list;
  if (posts.items.length > 0) return <ListEnd posts={posts} endText={endText} />;
  if (posts.hasFailed) return <LoadFailed error={posts.error} onRetry={() => void list.retry()} />;
  if (posts.isEmpty) return empty ?? <EmptyFeed onReload={() => void list.refresh()} />;
  return <CardShapes />;
});

/** Stand where the first cards will be, when they take their time. */
const CardShapes = () => (
  <div className={styles.shapes} role="progressbar" aria-label="加载中">
    {Array.from({ length: FIRST_CARDS }, (_, index) => (
      <span key={index} />
    ))}
  </div>
);
