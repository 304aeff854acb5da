/*
 * Lays out a feed's posts in columns and draws only the tiles that overlap the window given by
 * `useGridWindow`. Scrolling goes through `list`, which holds the position, so a view made anew
 * can return to it. `useTiles` computes all heights and spots beforehand; drawing, loading more
 * and keeping the place on a resize rely on these numbers and do not measure cards.
 */
import { observer } from "mobx-react-lite";
import {
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from "react";
import { cardHeight } from "../../../posts/card/cardHeight";
import { exposeSession } from "../../../posts/card/useExposure";
import { WaterfallCard } from "../../../posts/card/WaterfallCard";
import type { WaterfallItem } from "../../../posts/WaterfallItem";
import {
  AnalyticsVideoBoxCard,
  type CardPlace,
} from "../../../services/analytics/PostCardAnalytics";
import type { FeedList } from "../FeedList";
import { columnsFor, GAP, Masonry, type Tile } from "./Masonry";
import { GridStates } from "./GridStates";
import { PullSpace } from "./PullSpace";
import { PullToRefresh } from "./PullToRefresh";
import { useGridWindow } from "./useGridWindow";
import { useTextScale } from "./useTextScale";
import styles from "./WaterfallGrid.module.css";

/** Something else than a post, as the first tile. */
export interface Lead {
  readonly id: string;
  /**
   * The tile gets exactly this height, so the view has to fit into it.
   */
  heightFor(width: number, textScale: number): number;
  readonly view: ReactNode;
}

interface Props {
  list: FeedList;
  /** Where its cards are counted. The same object each time, or all cards are drawn again. */
  place: CardPlace;
  onOpen: (item: WaterfallItem) => void;
  /**
   * Compared by identity: a new object has all tiles laid out again.
   */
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
  const { list, place, onOpen, header, empty, end, showPublishTime = false } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLDivElement>(null);
  const [pull] = useState(() => new PullToRefresh(() => list.refresh()));
  const { width, from, to, loadTo, moveTo } = useGridWindow(scroller, list.scrollTop);

  // While a pull is running the old cards stay, even if the list already has others.
  const items = useStill(list.posts.items, pull.isRunning);
  // A lead that arrives or changes while the list is being read waits, so that it does not push
  // the cards away. One that is taken back goes at once.
  const lead = useStill(props.lead, props.lead !== undefined && list.isBeingRead());
  const layout = useTiles(items, lead, width, showPublishTime);
  const { tiles, spots, height, columnWidth } = layout;
  useReturns(scroller, list);
  useKeptPlace(scroller, field, list, layout);

  // On a screen 800 high at the top, `loadTo` is 160 + 800 + 2 * 800 = 2560, so a field of 2500
  // pixels asks for more posts.
  const canLoadMore = loadTo > height && !pull.isRunning && list.posts.canLoadMore;
  useEffect(() => {
    if (canLoadMore) void list.posts.loadMore();
  }, [canLoadMore, list]);

  useEffect(() => {
    const forget = () => AnalyticsVideoBoxCard.clearExposeSession(exposeSession(place));
    const stopListening = list.refreshes.listen(forget);
    return () => {
      stopListening();
      forget();
    };
  }, [list, place]);

  const follow = useCallback(() => {
    // The list has to be told first, because the next line reads the position back from it.
    list.moveTo(scroller.current!.scrollTop);
    moveTo(list.scrollTop);
  }, [list, moveTo]);

  return (
    <div ref={scroller} className={styles.scroller} onScroll={follow}>
      <PullSpace pull={pull} list={list} scroller={scroller}>
        {header}
        <div ref={field} className={styles.field} style={{ height }}>
          {tiles.map((tile, index) => {
            const { column, top } = spots[index]!;
            // At the top of a screen 800 high the window runs from -800 to 1760: a tile that
            // begins at 1700 is drawn, one at 1800 is not.
            if (top > to || top + tile.height < from) return null;
            const x = GAP + column * (columnWidth + GAP);
            return (
              <div
                key={tile.id}
                className={styles.tile}
                style={{ left: x, top, width: columnWidth, height: tile.height }}
              >
                {tile.item ? (
                  <WaterfallCard
                    item={tile.item}
                    place={place}
                    onOpen={onOpen}
                    showPublishTime={showPublishTime}
                  />
                ) : (
                  lead?.view
                )}
              </div>
            );
          })}
        </div>
        <GridStates list={list} empty={empty} end={end} />
      </PullSpace>
    </div>
  );
});

/**
 * `item` is absent only in the lead's tile, which is how the drawing tells the two apart.
 */
interface PostTile extends Tile {
  readonly item?: WaterfallItem;
}

/** The latest value, except while everything must stay as it is. */
function useStill<T>(value: T, isStill: boolean): T {
  const [shown, setShown] = useState(value);
  // Setting state while rendering makes React render again at once. The check for a difference
  // keeps this from going on forever.
  if (!isStill && shown !== value) setShown(value);
  return isStill ? shown : value;
}

function useTiles(
  items: readonly WaterfallItem[],
  lead: Lead | undefined,
  width: number,
  showPublishTime: boolean,
) {
  const textScale = useTextScale();
  const columns = columnsFor(width);
  // Leaves one gap at each side and one between columns. For a width of 400, two columns and a gap
  // of 8, say, it gives 392 / 2 - 8 = 188, with columns at 8 and 204.
  const columnWidth = (width - GAP) / columns - GAP;
  const [masonry] = useState(() => new Masonry());

  return useMemo(() => {
    const look = { width: columnWidth, textScale, showPublishTime };
    const tiles: PostTile[] = items.map((item) => ({
      id: item.id,
      height: cardHeight(item, look),
      item,
    }));
    if (lead) tiles.unshift({ id: lead.id, height: lead.heightFor(columnWidth, textScale) });
    return { tiles, columnWidth, ...masonry.arrange(tiles, columns) };
  }, [items, lead, columns, columnWidth, textScale, showPublishTime, masonry]);
}

type Tiles = ReturnType<typeof useTiles>;

/** Goes back to the top when the list asks for it: the last screens of the way can be seen. */
function useReturns(scroller: RefObject<HTMLElement | null>, list: FeedList): void {
  useEffect(
    () =>
      list.returns.listen(() => {
        const element = scroller.current!;
        // From 10000 pixels down with a height of 800 it jumps to 1600 and glides from there; from
        // 500 it just glides.
        element.scrollTop = Math.min(element.scrollTop, 2 * element.clientHeight);
        element.scrollTo({ top: 0, behavior: "smooth" });
      }),
    [scroller, list],
  );
}

/** Keeps the same cards on the screen when the columns change, or when the whole view is made anew. */
function useKeptPlace(
  scroller: RefObject<HTMLElement | null>,
  field: RefObject<HTMLElement | null>,
  list: FeedList,
  { tiles, spots, columnWidth }: Tiles,
): void {
  const last = useRef({ tiles, spots, columnWidth });

  useLayoutEffect(() => {
    const before = last.current;
    // Stored on each run, before the early return, so that `before` is the latest layout with the
    // old width and not an outdated one.
    last.current = { tiles, spots, columnWidth };
    const element = scroller.current!;
    if (before.columnWidth === columnWidth) return;

    const start = field.current!.offsetTop;
    const passed = list.scrollTop - start;
    // Finds the first tile that reaches below the top edge of the screen. If there is none, the
    // index is -1, `spot` becomes undefined and nothing scrolls.
    const index = before.spots.findIndex(({ top }, at) => top + before.tiles[at]!.height > passed);
    const spot = spots[tiles.findIndex(({ id }) => id === before.tiles[index]?.id)];
    // Keeps the distance into the card: with `passed` at 1000 and the card moving from 900 to 700,
    // the new position is `start` + 800. While the field's top is still in view, nothing needs
    // correcting.
    if (passed > 0 && spot)
      element.scrollTo({ top: start + spot.top + passed - before.spots[index]!.top });
  }, [scroller, field, list, tiles, spots, columnWidth]);

  // A layout effect runs before the browser paints, so the top of the list does not flash up
  // first. The field already has its full height by then, which leaves room to scroll.
  useLayoutEffect(() => {
    scroller.current!.scrollTo({ top: list.scrollTop });
  }, [scroller, list]);
}
