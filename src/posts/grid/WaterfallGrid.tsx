import { observer } from "mobx-react-lite";
import {
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from "react";
import { exposeSession } from "../card/useExposure";
import { WaterfallCard } from "../card/WaterfallCard";
import { AnalyticsVideoBoxCard, type CardPlace } from "../../services/analytics/PostCardAnalytics";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { useStill } from "../../ui/useStill";
import type { FeedList } from "./FeedList";
import { openCard } from "./openCard";
import { GridField } from "./GridField";
import { GridStates } from "./GridStates";
import { type Tile, useGridLayout } from "./useGridLayout";
import { useKeptPlace } from "./useKeptPlace";
import { useScreen } from "./useScreen";
import styles from "./WaterfallGrid.module.css";

/** Something else than a post, as the first tile. */
export interface Lead {
  readonly id: string;
  heightFor(width: number, textScale: number): number;
  readonly view: ReactNode;
}

/** The next posts are fetched when so many screens are left. */
const LOAD_AHEAD = 4;

interface Props {
  list: FeedList;
  /** Where its cards are counted. The same object each time, or all cards are drawn again. */
  place: CardPlace;
  lead?: Lead | undefined;
  /** Scrolls along above the cards. */
  header?: ReactNode;
  /** In place of the usual words when there are no posts. */
  empty?: ReactNode;
  /** In place of the usual words after the last post. */
  end?: ReactNode;
  showPublishTime?: boolean;
}

/** A feed as columns of cards. Only those near the screen are drawn, however long it is. */
export const WaterfallGrid = observer((props: Props) => {
  const { list, place, header, empty, end, showPublishTime = false } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLDivElement>(null);
  const screen = useScreen(scroller);
  const [pull] = useState(() => new PullToRefresh(() => list.refresh()));

  const items = useStill(list.posts.items, pull.isRunning);
  // Alone it would stand beside a hole.
  const offered = items.length > 0 ? props.lead : undefined;
  const lead = useStill(offered, offered !== undefined && list.isBeingRead());
  // Before the first drawing, which then has the kept posts already.
  useLayoutEffect(() => void list.show(), [list]);
  const layout = useGridLayout(list.masonry, items, lead, screen.width, showPublishTime);
  useKeptPlace(scroller, field, list, layout);
  useReturns(scroller, list);
  useExposeSession(list, place);

  const isMoreWanted = list.posts.canLoadMore && !pull.isRunning;
  useLoadAhead(scroller, list, layout.height - LOAD_AHEAD * screen.height, isMoreWanted);

  const draw = useCallback(
    ({ item }: Tile) =>
      item ? (
        <WaterfallCard
          item={item}
          place={place}
          onOpen={(post) => openCard(list, place, post)}
          showPublishTime={showPublishTime}
        />
      ) : (
        lead?.view
      ),
    [list, place, showPublishTime, lead],
  );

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
        <GridField
          layout={layout}
          list={list}
          scroller={scroller}
          screenHeight={screen.height}
          field={field}
          draw={draw}
        />
        <GridStates list={list} empty={empty} end={end} />
      </PullSpace>
    </div>
  );
});

/** Fetches the next page before the person comes to the end. */
function useLoadAhead(
  scroller: RefObject<HTMLElement | null>,
  list: FeedList,
  from: number,
  isWanted: boolean,
): void {
  useEffect(() => {
    const element = scroller.current!;
    if (!isWanted) return;
    const look = () => list.scrollTop > from && void list.posts.loadMore();
    look();
    element.addEventListener("scroll", look, { passive: true });
    return () => element.removeEventListener("scroll", look);
  }, [scroller, list, from, isWanted]);
}

/** Goes back to the top when the list asks for it: the last screens of the way can be seen. */
function useReturns(scroller: RefObject<HTMLElement | null>, list: FeedList): void {
  useEffect(
    () =>
      list.returns.listen(() => {
        const element = scroller.current!;
        element.scrollTop = Math.min(element.scrollTop, 2 * element.clientHeight);
        element.scrollTo({ top: 0, behavior: "smooth" });
      }),
    [scroller, list],
  );
}

/** Posts count as seen anew after a refresh, and when the list is left. */
function useExposeSession(list: FeedList, place: CardPlace): void {
  useEffect(() => {
    const forget = () => AnalyticsVideoBoxCard.clearExposeSession(exposeSession(place));
    const stopListening = list.refreshes.listen(forget);
    return () => {
      stopListening();
      forget();
    };
  }, [list, place]);
}
