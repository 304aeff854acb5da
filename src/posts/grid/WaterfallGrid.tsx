/*
 * Puts the grid into its scrolling element and links that element with the `FeedList`. Scroll
 * events go to `list.moveTo`, from which the cards learn what to draw and when to load more. In
 * return, the list's `returns` scroll the element to the top, and a pull calls `list.refresh`.
 */
import { observer } from "mobx-react-lite";
import {
  type ReactNode,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { returnToTop } from "../../ui/returnToTop";
import type { FeedList } from "./FeedList";
import { GridCards, type GridProps } from "./GridCards";
import { useScreen } from "./useScreen";
import styles from "./WaterfallGrid.module.css";

interface Props extends GridProps {
  /**
   * Scrolls along with the cards, so `list.scrollTop` counts its height too.
   */
  header?: ReactNode;
}

/**
 * While a pull is running, `isStill` makes the cards keep their posts and lead and load no further
 * pages.
 */
export const WaterfallGrid = observer(({ header, ...grid }: Props) => {
  const { list, place } = grid;
  const scroller = useRef<HTMLDivElement>(null);
  const screen = useScreen(scroller);
  const [pull] = useState(() => new PullToRefresh(() => list.refresh()));
  useMoves(scroller, list);
  useEffect(() => list.returns.listen(() => returnToTop(scroller.current!)), [list]);

  return (
    <div
      ref={scroller}
      className={styles.scroller}
      role="feed"
      aria-label={place.tagName ?? place.cityName}
      aria-busy={list.posts.isLoading}
    >
      <PullSpace pull={pull} isRefreshing={list.isRefreshing} scroller={scroller}>
        {header}
        <GridCards
          {...grid}
          screen={screen}
          isStill={pull.isRunning}
          onScrollTo={(top) => scroller.current!.scrollTo({ top })}
        />
      </PullSpace>
    </div>
  );
});

/**
 * Restores the position before it listens, so a new view starts where the last one of this list
 * was left. This works although few tiles are drawn, because the field has the height of the whole
 * layout.
 */
function useMoves(scroller: RefObject<HTMLElement | null>, list: FeedList): void {
  useLayoutEffect(() => {
    const element = scroller.current!;
    element.scrollTo({ top: list.scrollTop });
    const follow = () => list.moveTo(element.scrollTop);
    element.addEventListener("scroll", follow, { passive: true });
    return () => element.removeEventListener("scroll", follow);
  }, [scroller, list]);
}
