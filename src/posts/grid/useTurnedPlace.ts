/*
 * Compares each new layout with the last one and, if the first tile's width differs, works out
 * where the topmost visible card has gone. The caller does the scrolling through `scrollTo`;
 * without it nothing moves.
 */
import { type RefObject, useLayoutEffect, useRef } from "react";
import type { FeedList } from "./FeedList";
import type { GridLayout } from "./useGridLayout";

/** Keeps the same cards on the screen when the columns change. */
export function useTurnedPlace(
  field: RefObject<HTMLElement | null>,
  list: FeedList,
  layout: GridLayout,
  scrollTo?: (passed: number) => void,
): void {
  const last = useRef(layout);

  useLayoutEffect(() => {
    const { tiles } = last.current;
    const isTurned = last.current.tiles[0]?.width !== layout.tiles[0]?.width;
    // Stored before the early return, so that the next comparison starts from the latest layout
    // even if this one changed no width.
    last.current = layout;
    if (!isTurned) return;

    const start = field.current!.offsetTop;
    const passed = list.scrollTop - start;
    const before = tiles.find(({ top, height }) => top + height > passed);
    const now = layout.tiles.find(({ id }) => id === before?.id);
    if (passed > 0 && before && now) scrollTo?.(start + passed + now.top - before.top);
  }, [field, list, layout, scrollTo]);
}
