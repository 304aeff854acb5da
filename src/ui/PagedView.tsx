/*
 * Shows a `PagedList` in a scrolling element: the items, then whatever `stateOf` picks for the
 * list's state. Pulling down refreshes the list, and coming near the end loads more. The scroll
 * position goes to the list through `moveTo`, on mounting and at each scroll.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, type RefObject, useEffect, useRef, useState } from "react";
import type { PagedList } from "../kernel/PagedList";
import { Approach } from "./Approach";
import { ListEnd } from "./ListEnd";
import { LoadFailed } from "./NoData";
import styles from "./PagedView.module.css";
import { PullSpace } from "./PullSpace";
import { PullToRefresh } from "./PullToRefresh";
import { Spinner } from "./Spinner";
import { tellFailedRefresh } from "./tellFailedRefresh";
import { useStill } from "./useStill";

interface Props<Item> {
  list: PagedList<Item>;
  empty: ReactNode;
  endText?: string;
  /** Replaces `endText` below the last item. */
  end?: ReactNode;
  /** How far from the end the next page is requested, as a CSS length. */
  reach?: string;
  /**
   * What a pull starts instead of `list.refresh()`.
   */
  onRefresh?: () => Promise<void>;
  below?: ReactNode;
  scroller?: RefObject<HTMLDivElement | null>;
  children: (items: readonly Item[]) => ReactNode;
}

function View<Item>(props: Props<Item>) {
  const { list, reach = "150vh", onRefresh = () => list.refresh(), below, children } = props;
  const own = useRef<HTMLDivElement>(null);
  const scroller = props.scroller ?? own;
  // The initializer runs only once, so a render in the middle of a pull keeps the state of the
  // gesture.
  const [pull] = useState(
    () => new PullToRefresh(() => onRefresh().then(() => tellFailedRefresh(list))),
  );
  const items = useStill(list.items, pull.isRunning);
  // The list may still have the scroll position of an earlier view.
  useEffect(() => list.moveTo(scroller.current!.scrollTop), [list, scroller]);

  // The key gives `Approach` a new mount whenever the number of items changes, so that it can ask
  // for the next page in turn. It is left out during a pull's refresh, so nothing is appended from
  // here meanwhile.
  return (
    <div
      ref={scroller}
      className={styles.scroller}
      onScroll={({ currentTarget }) => list.moveTo(currentTarget.scrollTop)}
    >
      <PullSpace pull={pull} scroller={scroller}>
        <div className={styles.items}>
          {children(items)}
          {list.canLoadMore && !pull.isRunning && (
            <Approach key={items.length} reach={reach} onSeen={() => void list.loadMore()} />
          )}
        </div>
        {stateOf(props)}
        {below}
      </PullSpace>
    </div>
  );
}

/**
 * `observer` loses the type parameter. The cast restores it, so `children` gets items of the
 * list's own type.
 */
export const PagedView = observer(View) as typeof View;

/**
 * The order matters. With items on screen, a failure must not replace them, so `ListEnd` deals
 * with it. The full error view is for a list without items, and the spinner for one that has
 * neither failed nor is empty.
 */
function stateOf<Item>({ list, empty, endText, end }: Props<Item>): ReactNode {
  if (list.items.length > 0) return <ListEnd posts={list} endText={endText} end={end} />;
  if (list.hasFailed) return <LoadFailed error={list.error} onRetry={() => void list.retry()} />;
  if (list.isEmpty) return empty;
  return (
    <p className={styles.waiting}>
      <Spinner size={24} />
    </p>
  );
}
