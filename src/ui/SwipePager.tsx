import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { isMotionUnwanted } from "../platform/isMotionUnwanted";
import styles from "./SwipePager.module.css";

interface Props {
  index: number;
  /** Called when a swipe is more than half way to another page. */
  onIndexChange: (index: number) => void;
  /** A page that was built stays mounted. */
  pages: readonly { readonly key: string | number; readonly build: () => ReactNode }[];
}

/** A page this close to its place, in page widths, has arrived. */
const ARRIVED = 0.003;

/** Pages side by side that the user swipes, by the browser's own scrolling. */
export function SwipePager({ index, onIndexChange, pages }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  /** `onIndexChange` isn't called for pages on the way to this one. */
  const target = useRef<number>(undefined);
  /** Whether a scroll counts as the user's, not the browser's. Only then is `onIndexChange` called. */
  const isByHand = useRef(false);
  const isTouched = useRef(false);
  const [opened, setOpened] = useState<ReadonlySet<string | number>>(
    () => new Set([pages[index]!.key]),
  );

  const isPlaced = useRef(false);
  useLayoutEffect(() => {
    const element = strip.current!;
    const { scrollLeft, clientWidth } = element;
    const behavior = isPlaced.current && !isMotionUnwanted() ? "smooth" : "instant";
    isPlaced.current = true;
    if (Math.round(scrollLeft / clientWidth) === index) return;
    target.current = index;
    isByHand.current = false;
    // Switches scroll snapping off, since the browser would snap back to the former page whenever something
    // in a page changes its size.
    element.dataset.turning = "true";
    element.scrollTo({ left: index * clientWidth, behavior });
  }, [index]);

  function endTurning() {
    target.current = undefined;
    delete strip.current!.dataset.turning;
  }

  function follow() {
    const { scrollLeft, clientWidth } = strip.current!;
    if (clientWidth === 0) return;
    const at = scrollLeft / clientWidth;

    if (target.current !== undefined) {
      open(target.current);
      if (Math.abs(at - target.current) < ARRIVED) endTurning();
      return;
    }
    const nearest = Math.round(at);
    if (!isByHand.current) {
      if (nearest !== index) strip.current!.scrollTo({ left: index * clientWidth });
      return;
    }
    open(Math.floor(at), Math.ceil(at));
    if (nearest !== index && pages[nearest]) onIndexChange(nearest);
  }

  function settle() {
    isByHand.current &&= isTouched.current;
    const { current: to } = target;
    const { clientWidth } = strip.current!;
    // Goes on if the browser has interrupted the scroll to `target`.
    if (to !== undefined) strip.current!.scrollTo({ left: to * clientWidth });
  }

  function take() {
    isByHand.current = true;
    endTurning();
  }

  /** Counts a key press as scrolling by hand, unless it is typed into a field. */
  function press({ target: pressed }: KeyboardEvent) {
    if (!(pressed as Element).matches("input, textarea, [contenteditable]")) take();
  }

  function touch() {
    isTouched.current = true;
    take();
  }

  function letGo() {
    isTouched.current = false;
  }

  function open(...indexes: readonly number[]) {
    const keys = indexes.flatMap((at) => pages[at]?.key ?? []);
    if (keys.some((key) => !opened.has(key))) setOpened(new Set([...opened, ...keys]));
  }

  return (
    <div
      ref={strip}
      className={styles.strip}
      onScroll={follow}
      onTouchStart={touch}
      onTouchEnd={letGo}
      onTouchCancel={letGo}
      onWheel={take}
      onKeyDown={press}
      onScrollEnd={settle}
    >
      {pages.map(({ key, build }, at) => (
        <div key={key} className={styles.page} inert={at !== index}>
          {opened.has(key) && build()}
        </div>
      ))}
    </div>
  );
}
