import { memo, type ReactNode, type RefObject, useEffect } from "react";
import type { FeedList } from "../FeedList";
import { useDrawnTiles } from "./useDrawnTiles";
import type { GridLayout, Tile } from "./useGridLayout";
import styles from "./WaterfallGrid.module.css";

interface Props {
  layout: GridLayout;
  list: FeedList;
  scroller: RefObject<HTMLElement | null>;
  /** How much of it can be seen, in pixels. */
  screenHeight: number;
  field: RefObject<HTMLDivElement | null>;
  draw: (tile: Tile) => ReactNode;
  /** Called while the end is near. */
  onEndNear: () => void;
}

/** Posts are fetched so many screens ahead. */
const LOAD_AHEAD = 3;

/** The cards. What happens here happens while a finger moves, so it is kept apart from all else. */
export const GridField = memo((props: Props) => {
  const { layout, list, scroller, screenHeight, field, draw, onEndNear } = props;
  const drawn = useDrawnTiles(layout.tiles, list, scroller, screenHeight);

  const lastTop = drawn.at(-1)?.top ?? 0;
  const isEndNear = lastTop + LOAD_AHEAD * screenHeight > layout.height;
  useEffect(() => {
    if (isEndNear) onEndNear();
  }, [isEndNear, onEndNear]);

  return (
    <div ref={field} className={styles.field} style={{ height: layout.height }}>
      {drawn.map((tile) => (
        <TileBox key={tile.id} tile={tile} draw={draw} />
      ))}
    </div>
  );
});

const TileBox = memo(({ tile, draw }: { tile: Tile; draw: Props["draw"] }) => {
  const { left, top, width, height } = tile;
  return (
    <div className={styles.tile} style={{ left, top, width, height }}>
      {draw(tile)}
    </div>
  );
});
