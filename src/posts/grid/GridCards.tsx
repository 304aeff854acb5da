import { observer } from "mobx-react-lite";
import { type ReactNode, useCallback, useEffect, useLayoutEffect, useRef } from "react";
import { AnalyticsVideoBoxCard, type CardPlace } from "../../services/analytics/PostCardAnalytics";
import { useStill } from "../../ui/useStill";
import { exposeSession } from "../card/useExposure";
import { WaterfallCard } from "../card/WaterfallCard";
import type { Post } from "../Post";
import type { FeedList } from "./FeedList";
import { GridField } from "./GridField";
import { GridStates } from "./GridStates";
import { openCard } from "./openCard";
import { type Lead, type Tile, useGridLayout } from "./useGridLayout";
import { useTurnedPlace } from "./useTurnedPlace";
import type { Screen } from "./useScreen";

export interface GridProps {
  list: FeedList;
  /** Where its cards are counted. The same object each time, or all cards are drawn again. */
  place: CardPlace;
  lead?: Lead | undefined;
  /** In place of the usual words when there are no posts. */
  empty?: ReactNode;
  /** In place of the usual words after the last post. */
  end?: ReactNode;
  endText?: string;
  showPublishTime?: boolean;
  /** In place of the usual card. The same function each time, or all cards are drawn again. */
  card?: ((post: Post) => ReactNode) | undefined;
}

/** The next posts are fetched when so many screens are left. */
const LOAD_AHEAD = 4;
/** Cards are confirmed when they are within so many screens of the screen's upper edge. */
const CONFIRM_WITHIN = 1.5;

interface Props extends GridProps {
  /** The size of what scrolls the cards. */
  screen: Screen;
  /** Nothing may change now. */
  isStill?: boolean;
  /** Scrolls so that this much of the cards has gone by. */
  onScrollTo?: (passed: number) => void;
}

/**
 * A feed as columns of cards, for a page that scrolls it together with other things and tells the list
 * how far (`list.moveTo`). Only cards near the screen are drawn, however long it is.
 */
export const GridCards = observer((props: Props) => {
  const { list, place, screen, isStill = false, showPublishTime = false, card } = props;
  const field = useRef<HTMLDivElement>(null);

  const items = useStill(list.posts.items, isStill);
  // Without posts the card would stand alone beside an empty column.
  const lead = useStill(items.length > 0 ? props.lead : undefined, isStill);
  // Before the first drawing, which then has the kept posts already.
  useLayoutEffect(() => void list.show(), [list]);
  const layout = useGridLayout(list, items, lead, screen, showPublishTime);
  useTurnedPlace(field, list, layout, props.onScrollTo);
  useExposeSession(list, place);
  useConfirmation(list, layout.tiles, screen.height, list.posts.state === "ready");
  useLoadAhead(
    list,
    layout.height - LOAD_AHEAD * screen.height,
    list.posts.canLoadMore && !isStill,
  );

  const draw = useCallback(
    ({ item }: Tile) => {
      if (!item) return lead?.view;
      if (card) return card(item);
      return (
        <WaterfallCard
          item={item}
          place={place}
          onOpen={(post) => void openCard(list, place, post)}
          showPublishTime={showPublishTime}
        />
      );
    },
    [list, place, showPublishTime, lead, card],
  );

  return (
    <>
      <GridField
        layout={layout}
        list={list}
        screenHeight={screen.height}
        field={field}
        draw={draw}
      />
      <GridStates list={list} empty={props.empty} end={props.end} endText={props.endText} />
    </>
  );
});

/** Fetches the next page before the person comes to the end. */
function useLoadAhead(list: FeedList, from: number, isWanted: boolean): void {
  useEffect(() => {
    if (!isWanted) return;
    const look = () => list.scrollTop > from && void list.posts.loadMore();
    look();
    return list.moves.listen(look);
  }, [list, from, isWanted]);
}

/**
 * Asks after the unconfirmed posts that are in sight, or about to be. The list's own answer comes first:
 * it takes the place of some, or of all.
 */
function useConfirmation(
  list: FeedList,
  tiles: readonly Tile[],
  screenHeight: number,
  isWanted: boolean,
): void {
  useEffect(() => {
    if (!isWanted) return;
    const waiting = new Set(tiles.filter(({ item }) => item && list.isUnconfirmed(item)));
    const look = () => {
      for (const tile of waiting) {
        if (Math.abs(tile.top - list.scrollTop) > CONFIRM_WITHIN * screenHeight) continue;
        waiting.delete(tile);
        void list.confirm(tile.item!);
      }
    };
    look();
    return list.moves.listen(look);
  }, [list, tiles, screenHeight, isWanted]);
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
