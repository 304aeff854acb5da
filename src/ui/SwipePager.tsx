import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import styles from "./SwipePager.module.css";

interface Props {
  index: number;
  /** A swipe has turned to another page, or is more than half way there. */
  onIndexChange: (index: number) => void;
  /** Each page is made when it first comes into sight, and lives on from then. */
  pages: readonly { readonly key: string | number; readonly build: () => ReactNode }[];
}

/** So near to its place, in pages, a page is there. */
const ARRIVED = 0.01;

/**
 * Pages side by side that a finger turns. The browser does the moving; at its first and last page a
 * pager within another one leaves the finger to that.
 */
export function SwipePager({ index, onIndexChange, pages }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  /** Where a tap leads; the pages on the way there don't count. */
  const target = useRef<number>(undefined);
  const [opened, setOpened] = useState<ReadonlySet<string | number>>(
    () => new Set([pages[index]!.key]),
  );

  const isPlaced = useRef(false);
  useLayoutEffect(() => {
    const { scrollLeft, clientWidth } = strip.current!;
    const behavior = isPlaced.current ? "smooth" : "instant";
    isPlaced.current = true;
    if (Math.round(scrollLeft / clientWidth) === index) return;
    target.current = index;
    strip.current!.scrollTo({ left: index * clientWidth, behavior });
  }, [index]);

  function follow() {
    const { scrollLeft, clientWidth } = strip.current!;
    if (clientWidth === 0) return;
    const at = scrollLeft / clientWidth;

    if (target.current !== undefined) {
      open(target.current);
      if (Math.abs(at - target.current) < ARRIVED) target.current = undefined;
      return;
    }
    open(Math.floor(at), Math.ceil(at));
    const nearest = Math.round(at);
    if (nearest !== index && pages[nearest]) onIndexChange(nearest);
  }

  /** Also when the way to the target was broken off. */
  function arrive() {
    target.current = undefined;
    follow();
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
      onScrollEnd={arrive}
      onTouchStart={() => (target.current = undefined)}
    >
      {pages.map(({ key, build }, at) => (
        <div key={key} className={styles.page} inert={at !== index}>
          {opened.has(key) && build()}
        </div>
      ))}
    </div>
  );
}
