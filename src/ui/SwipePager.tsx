import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { isMotionUnwanted } from "../platform/isMotionUnwanted";
import styles from "./SwipePager.module.css";

interface Props {
  index: number;
  /** A swipe has turned to another page, or is more than half way there. */
  onIndexChange: (index: number) => void;
  /** Each page is made when it first comes into sight, and lives on from then. */
  pages: readonly { readonly key: string | number; readonly build: () => ReactNode }[];
}

/** So near to its place, in pages, a page is there. */
const ARRIVED = 0.003;

/**
 * Pages side by side that a finger turns. The browser does the moving; at its first and last page a
 * pager within another one leaves the finger to that.
 */
export function SwipePager({ index, onIndexChange, pages }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  /** Where a tap leads; the pages on the way there don't count. */
  const target = useRef<number>(undefined);
  /** Only a person turns pages: the browser also scrolls to bring something into view. */
  const isByHand = useRef(false);
  /**
   * Whether a finger is down. A scroll that ends meanwhile was the last swipe's, and this finger may still
   * turn the page.
   */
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
    // Else the browser, whenever something in a page changes its size, turns back to the former one.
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

  /** What a tap began may have been cut off, as when the browser brings a field into view. */
  function settle() {
    isByHand.current &&= isTouched.current;
    const { current: to } = target;
    const { clientWidth } = strip.current!;
    if (to !== undefined) strip.current!.scrollTo({ left: to * clientWidth });
  }

  function take() {
    isByHand.current = true;
    endTurning();
  }

  /** Keys move the strip too, but not those that somebody types. */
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
