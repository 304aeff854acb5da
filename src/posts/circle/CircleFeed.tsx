/*
 * Shows a `CircleList` as a scrolling feed with pull to refresh, further loading and video
 * playback. The list holds the posts, the scroll position and the player; this component ties them
 * to the DOM through effects that run only while the feed is on show, where that matters. Rows far
 * from view are reduced to empty space, and `FeedState` fills the end of the feed.
 */
import { observer } from "mobx-react-lite";
import { memo, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { exposeSession } from "../card/useExposure";
import type { Post } from "../Post";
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
import { PostCard } from "./card/PostCard";
import { useEmptyHeight } from "./useEmptyHeight";
import { watchVideos } from "./watchVideos";

/** This many cards usually fill the tallest phone. */
const FIRST_CARDS = 3;
/** A card's height in pixels, assumed until the card is drawn. */
const USUAL_HEIGHT = 460;

interface Props {
  list: CircleList;
  label: string;
  isHidden?: boolean;
  isOnShow: boolean;
  /** Scrolls with the cards. */
  header?: ReactNode;
  empty?: ReactNode;
  endText?: string;
}

export const CircleFeed = observer((props: Props) => {
  const { list, label, isHidden = false, isOnShow, header, empty, endText } = props;
  const { posts, place, player } = list;
  const scroller = useRef<HTMLDivElement>(null);
  // The initializer function runs once, so a redraw in the middle of a pull keeps the same
  // `PullToRefresh`.
  const [pull] = useState(() => new PullToRefresh(() => list.refresh()));
  const items = useStill(posts.items, pull.isRunning);

  const isBare = items.length === 0;

  // A layout effect runs before the browser paints, so an emptied feed is never seen at its old
  // scroll position.
  useLayoutEffect(() => {
    if (isBare) scroller.current!.scrollTop = 0;
  }, [isBare]);
  useEffect(() => list.returns.listen(() => returnToTop(scroller.current!)), [list]);
  // Uses the same key as `useExposure`: the scope if there is one, otherwise position and tag id
  // joined. It runs when the place changes or the feed is removed.
  useEffect(() => () => AnalyticsCirclePostCard.clearExposeSession(exposeSession(place)), [place]);
  // The function that `player.enter` returns becomes the cleanup, so it runs as soon as the feed
  // is no longer on show.
  useEffect(() => {
    if (!isOnShow) return;
    void list.show();
    return player.enter(list);
  }, [list, player, isOnShow]);
  // Must be read while rendering, so that the observer redraws on a change and the effect below
  // starts or stops.
  const isRenewing = list.isRefreshing || pull.isRunning;
  // Videos aren't watched during a refresh or a pull. When that ends, the effect runs again and
  // watches the rows present then.
  useEffect(() => {
    if (!isOnShow || isRenewing) return;
    // Reads the list at each call, so posts loaded after the watch began are found as well. An
    // unknown or missing id gives undefined.
    const find = (postId: string | undefined) => list.posts.items.find(({ id }) => id === postId);
    return watchVideos(
      scroller.current!,
      () => player.post?.id,
      (postId) => player.show(find(postId)),
    );
  }, [list, player, isOnShow, isRenewing]);

  return (
    <div
      ref={scroller}
      className={styles.feed}
      role="feed"
      aria-label={label}
      aria-busy={posts.isLoading}
      hidden={isHidden}
      onScroll={({ currentTarget }) => list.moveTo(currentTarget.scrollTop)}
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

interface RowProps {
  list: CircleList;
  post: Post;
  /** The first cards are drawn at once. */
  isFirst: boolean;
}

/** A card's place in the list. Far from the visible part of the list, the place is empty. */
const CircleRow = memo(({ list, post, isFirst }: RowProps) => {
  const row = useRef<HTMLDivElement>(null);
  // The rows at index 0 to 2 start without a height and draw their cards at once; later ones begin
  // with 460. A number keeps that much space empty, while undefined draws the card and lets it set
  // the row's height.
  const height = useEmptyHeight(row, isFirst ? undefined : USUAL_HEIGHT);
  return (
    <div ref={row} className={styles.row} style={{ height }}>
      {height === undefined && <PostCard list={list} post={post} />}
    </div>
  );
});

type StateProps = Pick<Props, "list" | "empty" | "endText">;

/**
 * The order of the checks matters. Posts already loaded stay on screen with `ListEnd` even if a
 * later page fails, and the full failure notice appears only when there are none. If nothing has
 * failed and the list isn't known to be empty, it is still loading, so shapes are shown.
 */
const FeedState = observer(({ list, empty, endText = "没有更多了" }: StateProps) => {
  const { posts } = list;
  if (posts.items.length > 0) return <ListEnd posts={posts} endText={endText} />;
  if (posts.hasFailed) return <LoadFailed error={posts.error} onRetry={() => void list.retry()} />;
  if (posts.isEmpty) return empty ?? <EmptyFeed onReload={() => void list.refresh()} />;
  return <CardShapes />;
});

/**
 * Draws as many shapes as there are cards drawn at once.
 */
const CardShapes = () => (
  <div className={styles.shapes} role="progressbar" aria-label="加载中">
    {Array.from({ length: FIRST_CARDS }, (_, index) => (
      <span key={index} />
    ))}
  </div>
);
