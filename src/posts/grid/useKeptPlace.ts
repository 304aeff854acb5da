/*
 * Two layout effects set the scroll position before the browser paints: one shifts it when the
 * tiles change width, the other puts a newly mounted scroller back to `list.scrollTop`. The list
 * holds the position, so it outlives the element.
 */
import { type RefObject, useLayoutEffect, useRef } from "react";
import type { FeedList } from "./FeedList";
import type { GridLayout } from "./useGridLayout";

/** Keeps the same cards on the screen when the columns change, or when the whole view is made anew. */
export function useKeptPlace(
  scroller: RefObject<HTMLElement | null>,
  field: RefObject<HTMLElement | null>,
  list: FeedList,
  layout: GridLayout,
): void {
  const last = useRef(layout);

  useLayoutEffect(() => {
    const { tiles } = last.current;
    const isTurned = last.current.tiles[0]?.width !== layout.tiles[0]?.width;
    last.current = layout;
    if (!isTurned) return;

    const start = field.current!.offsetTop;
    const passed = list.scrollTop - start;
    // The first tile that still reaches below the screen's top edge. With `passed` 500, a tile at
    // 400 of height 200 qualifies; if its new top is 900, the view scrolls 500 further.
    const before = tiles.find(({ top, height }) => top + height > passed);
    const now = layout.tiles.find(({ id }) => id === before?.id);
    if (passed > 0 && before && now)
      scroller.current!.scrollTo({ top: start + passed + now.top - before.top });
  }, [scroller, field, list, layout]);

  useLayoutEffect(() => {
    scroller.current!.scrollTo({ top: list.scrollTop });
  }, [scroller, list]);
}
