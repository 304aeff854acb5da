import { type ReactNode, useMemo } from "react";
import { uniqueIds } from "../../kernel/uniqueIds";
import type { CardFace } from "../card/CardFace";
import { cardHeight } from "../card/cardHeight";
import type { Post } from "../Post";
import type { FeedList } from "./FeedList";
import { columnsFor, GAP } from "./Masonry";
import type { Screen } from "./useScreen";
import { useTextScale } from "./useTextScale";

/** A card among the posts that isn't a post, such as a campaign's. */
export interface Lead {
  readonly id: string;
  heightFor(width: number, textScale: number): number;
  readonly view: ReactNode;
}

/** A card's place in the grid, in pixels. */
export interface Tile {
  readonly id: string;
  /** Missing for a card that isn't a post. */
  readonly item?: Post;
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

export interface GridLayout {
  readonly tiles: readonly Tile[];
  readonly columns: number;
  readonly height: number;
}

/** The heights are known before the cards are drawn, so no card moves when its picture loads. */
export function useGridLayout(
  list: FeedList,
  items: readonly Post[],
  lead: Lead | undefined,
  screen: Screen,
  showPublishTime: boolean,
  face: ((post: Post) => CardFace) | undefined,
): GridLayout {
  const textScale = useTextScale();

  return useMemo(() => {
    const { masonry, scrollTop } = list;
    const columns = columnsFor(screen.width);
    const width = (screen.width - GAP) / columns - GAP;
    const look = { width, textScale, showPublishTime };
    // An endless list shows the same post again later.
    const tileId = uniqueIds();
    const blocks: { id: string; height: number; item?: Post }[] = items.map((item) => ({
      id: tileId(item.id),
      height: cardHeight(face?.(item) ?? item, look),
      item,
    }));
    if (lead) {
      const index = masonry.placeLead(lead.id, blocks, scrollTop + screen.height);
      blocks.splice(index, 0, { id: lead.id, height: lead.heightFor(width, textScale) });
    }

    const { spots, height } = masonry.arrange(blocks, columns);
    const tiles = blocks.map((block, index) => {
      const { column, top } = spots[index]!;
      return { ...block, left: GAP + column * (width + GAP), top, width };
    });
    return { tiles, columns, height };
  }, [items, lead, screen, textScale, showPublishTime, list, face]);
}
