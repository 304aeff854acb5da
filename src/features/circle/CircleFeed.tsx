/*
 * Draws one list of posts as a scrolling feed, with pull to refresh, loading of further pages and
 * a closing state below. The data comes from the list's PagedList, and the view reacts to it as an
 * observer. Effects tie the scroller to the outside: the list's returns signal scrolls it to the
 * top, and while the feed is on show watchVideos tells the circle's player which post to take.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { messageOf, NetworkError } from "../../api/ApiError";
import { exposeSession } from "../../posts/card/useExposure";
import { PublishRows } from "../../posts/publish/PublishRows";
import { AnalyticsCirclePostCard } from "../../services/analytics/PostCardAnalytics";
import { Approach } from "../../ui/Approach";
import { EmptyFeed } from "../../ui/EmptyFeed";
import { ListEnd } from "../../ui/ListEnd";
import { LoadFailed } from "../../ui/NoData";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { useStill } from "../../ui/useStill";
import type { CircleController } from "./CircleController";
import styles from "./CircleFeed.module.css";
import type { CircleList } from "./CircleList";
import { CircleRow } from "./CircleRow";
import { watchVideos } from "./watchVideos";

/** So many cards fill the tallest phone. */
const FIRST_CARDS = 3;

/**
 * isSelected decides whether the feed is hidden, isOnShow whether its videos are watched. A
 * selected feed under another page stays drawn but is not watched.
 */
interface Props {
  circle: CircleController;
  list: CircleList;
  label: string;
  isSelected: boolean;
  /** Whether it is the list to look at, and nothing lies over it. */
  isOnShow: boolean;
}

/** One of the circle's lists, card below card. */
export const CircleFeed = observer((props: Props) => {
  const { circle, list, label, isSelected, isOnShow } = props;
  const { posts, place } = list;
  const scroller = useRef<HTMLDivElement>(null);
  // The initializer function makes one PullToRefresh for the life of the feed, so a pull under way
  // survives new renders.
  const [pull] = useState(() => new PullToRefresh(() => list.refresh()));
  const items = useStill(posts.items, pull.isRunning);

  // What listen returns serves as the effect's cleanup. The scroller is looked up when the signal
  // comes, not when the effect runs.
  useEffect(
    () => list.returns.listen(() => scroller.current!.scrollTo({ top: 0, behavior: "smooth" })),
    [list],
  );
  // Does nothing on mount. The exposure session of a place is cleared when the feed goes away or
  // gets another place.
  useEffect(() => () => AnalyticsCirclePostCard.clearExposeSession(exposeSession(place)), [place]);
  useEffect(() => {
    if (!isOnShow) return;
    const { player } = circle;
    // Reads the items at the time of the call, so posts loaded later are found without starting
    // the watch again. An id that isn't in the list, or none at all, gives undefined.
    const find = (postId: string | undefined) => list.posts.items.find(({ id }) => id === postId);
    return watchVideos(
      scroller.current!,
      () => player.post?.id,
      (postId) => player.show(find(postId)),
    );
  }, [circle, list, isOnShow]);

  // The feed stays mounted while hidden. Approach has the number of items as its key: when a page
  // raises it from 10 to 20, a new Approach is mounted and can ask for the next page. The first 3
  // rows count as in sight from the start.
  return (
    <div
      ref={scroller}
      className={styles.feed}
      role="feed"
      aria-label={label}
      aria-busy={posts.isLoading}
      hidden={!isSelected}
    >
      <PullSpace pull={pull} isRefreshing={list.isRefreshing} scroller={scroller}>
        <PublishRows inCircle />
        {items.map((post, index) => (
          <CircleRow
            key={post.id}
            circle={circle}
            post={post}
            place={place}
            isFirst={index < FIRST_CARDS}
          />
        ))}
        {posts.canLoadMore && (
          <Approach key={items.length} reach="250vh" onSeen={() => void posts.loadMore()} />
        )}
        <FeedState list={list} />
      </PullSpace>
    </div>
  );
});

/** What the list says below its posts, or in place of them. */
const FeedState = observer(({ list }: { list: CircleList }) => {
  const { posts } = list;
  // Comes before the failure check on purpose: with posts on screen, a failed load must not
  // replace them with the full error view, so ListEnd gets the whole list state.
  if (posts.items.length > 0) return <ListEnd posts={posts} endText="没有更多了" />;
  if (posts.hasFailed)
    return (
      <LoadFailed
        text={messageOf(posts.error)}
        picture={posts.error instanceof NetworkError ? "offline" : "empty"}
        onRetry={() => void list.retry()}
      />
    );
  if (posts.isEmpty) return <EmptyFeed onReload={() => void list.refresh()} />;
  // What is left is a list with no posts, no failure and no confirmed emptiness, which means it is
  // still waiting.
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
