import { type RefObject, useEffect, useState } from "react";
import type { FeedList } from "../FeedList";
import type { Tile } from "./useGridLayout";

/** The tiles from `first` up to `end`, which is not among them. */
interface Range {
  readonly first: number;
  readonly end: number;
}

/**
 * The tiles to draw: those on the screen, and a screen more on both sides, as a fling is faster than the
 * drawing. Of these only one comes in a frame, so that no frame of a scroll has much to do.
 */
export function useDrawnTiles(
  tiles: readonly Tile[],
  list: FeedList,
  scroller: RefObject<HTMLElement | null>,
  height: number,
): readonly Tile[] {
  const [drawn, setDrawn] = useState<Range>({ first: 0, end: 0 });
  const { first, end } = include(drawn, rangeIn(tiles, list.scrollTop, list.scrollTop + height));

  useEffect(() => {
    const wanted = () => rangeIn(tiles, list.scrollTop - height, list.scrollTop + 2 * height);
    const isThere = () => first === wanted().first && end === wanted().end;
    const goOn = () => {
      if (!isThere()) setDrawn(approach({ first, end }, wanted()));
    };
    if (!isThere()) {
      const frame = requestAnimationFrame(goOn);
      return () => cancelAnimationFrame(frame);
    }
    const element = scroller.current!;
    element.addEventListener("scroll", goOn, { passive: true });
    return () => element.removeEventListener("scroll", goOn);
  }, [first, end, tiles, list, scroller, height]);

  return tiles.slice(first, end);
}

/** Tiles come in the order of their tops, but for few. */
function rangeIn(tiles: readonly Tile[], from: number, to: number): Range {
  const first = tiles.findIndex(({ top, height }) => top + height > from);
  return first < 0
    ? { first: 0, end: 0 }
    : { first, end: tiles.findLastIndex(({ top }) => top < to) + 1 };
}

/** After a jump nothing of the former range is of use. */
function include(drawn: Range, onScreen: Range): Range {
  if (drawn.end <= onScreen.first || drawn.first >= onScreen.end) return onScreen;
  return {
    first: Math.min(drawn.first, onScreen.first),
    end: Math.max(drawn.end, onScreen.end),
  };
}

function approach(now: Range, wanted: Range): Range {
  return {
    first: now.first + Math.sign(wanted.first - now.first),
    end: now.end + Math.sign(wanted.end - now.end),
  };
}
