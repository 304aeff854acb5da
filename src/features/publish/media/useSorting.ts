/*
 * Lets the author reorder tiles by holding and dragging one, or with the arrow keys. A press that
 * stays still long enough picks up an item, and each pointer move then passes the index under the
 * pointer to the list. The native listeners share `moved` and `timer`, while the `held` state is
 * there for rendering.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import { haptics } from "../../../platform/haptics";
import type { MediaList } from "./MediaList";
import type { MediaItem } from "./MediaItem";

const HOLD_MS = 350;
/**
 * In pixels. Moving 6 across and 6 down is about 8.5 away and cancels the hold, so a swipe can
 * still scroll.
 */
const STILL_RADIUS = 8;

/** The element that gets `ref` must have the tiles as its children, in the post's order. */
export function useSorting(list: MediaList) {
  const ref = useRef<HTMLDivElement>(null);
  const [held, setHeld] = useState<MediaItem>();

  useEffect(() => {
    const grid = ref.current!;
    const ending = new AbortController();
    const { signal } = ending;
    let timer: ReturnType<typeof setTimeout>;
    let start = { x: 0, y: 0 };
    let moved: MediaItem | undefined;

    function down({ target, clientX: x, clientY: y }: PointerEvent) {
      start = { x, y };
      const item = list.items[indexOf(grid, target)];
      clearTimeout(timer);
      timer = setTimeout(() => {
        moved = item;
        setHeld(item);
        if (item) haptics.medium();
      }, HOLD_MS);
    }

    function move({ clientX: x, clientY: y }: PointerEvent) {
      if (Math.hypot(x - start.x, y - start.y) > STILL_RADIUS) clearTimeout(timer);
      // A touch keeps reporting the element where it began, so the tile under the finger is looked
      // up by its position.
      if (moved) list.move(moved, indexOf(grid, document.elementFromPoint(x, y)));
    }

    function end() {
      clearTimeout(timer);
      setHeld(undefined);
      // Waits for the click event that ends the drag, so that `prevent` still suppresses it.
      setTimeout(() => (moved = undefined));
    }

    const prevent = (event: Event) => {
      if (!moved) return;
      event.preventDefault();
      event.stopPropagation();
    };

    grid.addEventListener("pointerdown", down, { signal });
    window.addEventListener("pointermove", move, { signal });
    for (const name of ["pointerup", "pointercancel"])
      window.addEventListener(name, end, { signal });
    // Capturing stops a click before the tile's buttons get it, and only a listener that isn't
    // passive may prevent the scrolling.
    for (const name of ["touchmove", "contextmenu", "click"])
      grid.addEventListener(name, prevent, { signal, capture: true, passive: false });
    return () => {
      clearTimeout(timer);
      ending.abort();
    };
  }, [list]);

  function onKeyDown({ key, target }: KeyboardEvent) {
    const step = { ArrowLeft: -1, ArrowRight: 1 }[key];
    const index = indexOf(ref.current!, target);
    const item = list.items[index];
    if (!step || !item) return;
    // The new order must be in the page before the focus is set, as moving an element can cost it
    // the focus.
    flushSync(() => list.move(item, index + step));
    (target as HTMLElement).focus();
  }

  return { held, grid: { ref, onKeyDown } };
}

function indexOf(grid: HTMLElement, target: EventTarget | null): number {
  // Gives -1 outside the grid. An element after the tiles gives an index with no item, so nothing
  // is picked up there.
  return [...grid.children].findIndex((tile) => target instanceof Node && tile.contains(target));
}
