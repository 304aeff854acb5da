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

const SLIDE = { duration: 250, easing: "ease-out" };

/** Pages side by side that the user swipes, by the browser's own scrolling. */
export function SwipePager({ index, onIndexChange, pages }: Props) {
  const strip = useRef<HTMLDivElement>(null);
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
    const from = Math.round(scrollLeft / clientWidth);
    if (from !== index) {
      isByHand.current = false;
      element.scrollTo({ left: index * clientWidth, behavior: "instant" });
      if (isPlaced.current && !isMotionUnwanted()) slide(element, from, index);
    }
    isPlaced.current = true;
  }, [index]);

  function follow() {
    const element = strip.current!;
    const { scrollLeft, clientWidth } = element;
    if (clientWidth === 0) return;
    if (!isByHand.current) {
      open(index);
      // The end of a swipe may still move the pages after a tap on another tab.
      const left = leftOf(element.children[index]!) - leftOf(element);
      if (Math.abs(left) >= 1) element.scrollBy({ left });
      return;
    }
    const at = scrollLeft / clientWidth;
    const nearest = Math.round(at);
    open(Math.floor(at), Math.ceil(at));
    if (nearest !== index && pages[nearest]) onIndexChange(nearest);
  }

  function settle() {
    isByHand.current &&= isTouched.current;
  }

  function take() {
    isByHand.current = true;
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
        <div key={key} className={styles.place}>
          <div className={styles.page} inert={at !== index}>
            {opened.has(key) && build()}
          </div>
        </div>
      ))}
    </div>
  );
}

const leftOf = (element: Element) => element.getBoundingClientRect().left;

const places = (...shifts: number[]) => ({ translate: shifts.map((shift) => `${shift * 100}%`) });

/** Moves two pages as if they were neighbours, so that none of those between them slides past. */
function slide(strip: HTMLElement, from: number, to: number): void {
  const [left, opened] = [from, to].map((at) => strip.children[at]?.firstElementChild);
  const side = Math.sign(to - from);
  left?.animate(places(to - from, to - from - side), SLIDE);
  opened?.animate(places(side, 0), SLIDE);
}
