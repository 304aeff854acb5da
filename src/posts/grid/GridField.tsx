/*
 * Draws the tiles of a finished layout, but only those that a `TilePool` holds in its slots. A new
 * layout reaches the pool through `arrange`, and a scroll through `list.moves` and `moveTo`. The
 * pool answers by changing its observable slots, which renders the views that read them.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useState } from "react";
import { PicturesWait } from "../../media/PicturesWait";
import type { FeedList } from "./FeedList";
import { type Slot, TilePool } from "./TilePool";
import type { GridLayout, Tile } from "./useGridLayout";
import styles from "./WaterfallGrid.module.css";

interface Props {
  layout: GridLayout;
  list: FeedList;
  screenHeight: number;
  field: RefObject<HTMLDivElement | null>;
  draw: (tile: Tile) => ReactNode;
}

/** A component of its own, so that a scroll doesn't render the rest of the grid again. */
export const GridField = observer((props: Props) => {
  const { layout, list, screenHeight, field, draw } = props;
  const [pool] = useState(() => new TilePool());

  // Runs before the browser paints, so tiles in sight don't appear a frame late. The cleanup ends
  // the pool's timer, which the next `arrange` starts again.
  useLayoutEffect(() => {
    pool.arrange(layout.tiles, list.scrollTop, screenHeight);
    return () => pool.stop();
  }, [pool, layout, list, screenHeight]);

  useEffect(() => list.moves.listen((top) => pool.moveTo(top)), [list, pool]);

  return (
    <div ref={field} className={styles.field} style={{ height: layout.height }}>
      {pool.slots.map((slot) => (
        <SlotView key={slot.id} slot={slot} draw={draw} />
      ))}
    </div>
  );
});

/**
 * Keyed by the slot and not by the tile, so its element stays mounted when the slot takes another
 * tile.
 */
const SlotView = observer(({ slot, draw }: { slot: Slot; draw: Props["draw"] }) => {
  const { left, top, width, height } = slot.tile;
  return (
    <div className={styles.tile} style={{ left, top, width, height }}>
      <PicturesWait value={!slot.loadsPictures}>{draw(slot.tile)}</PicturesWait>
    </div>
  );
});
