import { observer } from "mobx-react-lite";
import {
  type ReactNode,
  type RefObject,
  useCallback,
  useEffect,
  useLayoutEffect,
  useRef,
} from "react";
import { session } from "../../api/Session";
import { AnalyticsVideoBoxCard, type CardPlace } from "../../services/analytics/PostCardAnalytics";
import { useStill } from "../../ui/useStill";
import type { CardFace } from "../card/CardFace";
import { exposeSession } from "../card/useExposure";
import { WaterfallCard } from "../card/WaterfallCard";
import { openPost } from "../openPost";
import type { Post } from "../Post";
import type { FeedList } from "./FeedList";
import { GridField } from "./GridField";
import { GridStates } from "./GridStates";
import { type GridLayout, type Lead, type Tile, useGridLayout } from "./useGridLayout";
import type { Screen } from "./useScreen";

export interface GridProps {
  list: FeedList;
  /** Must stay the same object, or all cards are drawn again. */
  place: CardPlace;
  lead?: Lead | undefined;
  empty?: ReactNode;
  end?: ReactNode;
  endText?: string;
  showPublishTime?: boolean;
  /** Replaces the usual card. It must stay the same function, or all cards are drawn again. */
  card?: ((post: Post) => ReactNode) | undefined;
  /** What the card shows of a post, if that differs from the post itself. The layout is measured with it. */
  face?: (post: Post) => CardFace;
}

/** The next posts are loaded when this many screens of cards are left, including the visible one. */
const LOAD_AHEAD = 4;
/** After somebody signs in or out, posts within this many screens of the scroll position are loaded anew. */
const CONFIRM_WITHIN = 1.5;
/** With the usual cards, a guest may open this many posts at the top of a list, or all if it `isFree`. */
const FREE_POSTS = 5;

interface Props extends GridProps {
  screen: Screen;
  /** Whether the cards must not change now. */
  isStill?: boolean;
  onScrollTo?: (top: number) => void;
}

/** Only cards near the screen are drawn, so the page must tell `list.moveTo` each scroll position. */
export const GridCards = observer((props: Props) => {
  const { list, place, screen, isStill = false, showPublishTime = false, card, face } = props;
  const field = useRef<HTMLDivElement>(null);

  const items = useStill(list.posts.items, isStill);
  const lead = useStill(items.length > 0 ? props.lead : undefined, isStill);
  useLayoutEffect(() => void list.show(), [list]);
  const layout = useGridLayout(list, items, lead, screen, showPublishTime, face);
  useScrollAnchor(field, list, layout, props.onScrollTo);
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

async function openCard(list: FeedList, place: CardPlace, post: Post): Promise<void> {
  const { posts, isMixed, isFree } = list;
  const index = posts.items.findIndex(({ id }) => id === post.id);
  if (!isFree && index >= FREE_POSTS && !(await session.login())) return;
  void openPost({
    post,
    place,
    sequel: isMixed ? { kind: "related" } : { kind: "list", list, startsHere: true },
  });
}

/**
 * Calls `scrollTo` to keep the same cards on the screen when the width of the columns changes, as when the
 * phone is turned.
 */
function useScrollAnchor(
  field: RefObject<HTMLElement | null>,
  list: FeedList,
  layout: GridLayout,
  scrollTo?: (top: number) => void,
): void {
  const last = useRef(layout);

  useLayoutEffect(() => {
    const { tiles } = last.current;
    const isTurned = last.current.tiles[0]?.width !== layout.tiles[0]?.width;
    last.current = layout;
    if (!isTurned) return;

    const start = field.current!.offsetTop;
    const passed = list.scrollTop - start;
    const before = tiles.find(({ top, height }) => top + height > passed);
    const now = layout.tiles.find(({ id }) => id === before?.id);
    if (passed > 0 && before && now) scrollTo?.(start + passed + now.top - before.top);
  }, [field, list, layout, scrollTo]);
}

function useLoadAhead(list: FeedList, from: number, isWanted: boolean): void {
  useEffect(() => {
    if (!isWanted) return;
    const look = () => list.scrollTop > from && void list.posts.loadMore();
    look();
    return list.moves.listen(look);
  }, [list, from, isWanted]);
}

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

/** Lets posts count as seen again after a refresh, and in a new view of the list. */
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
