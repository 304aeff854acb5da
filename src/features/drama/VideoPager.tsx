import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from "react";
import { type Point, trackFingers } from "../../ui/trackFingers";
import styles from "./VideoPager.module.css";

interface Props {
  index: number;
  count: number;
  /** Something on the page needs the fingers for itself. */
  isLocked: boolean;
  onTurn: (index: number) => void;
  build: (index: number) => ReactNode;
}

/** So much of a page, slowly dragged, turns it. */
const DRAG_SHARE = 0.06;
/** In pixels per second. */
const FLING = 160;
const TURN_MS = 260;
/** Beyond the first and the last page the finger pulls against a spring. */
const RESISTANCE = 0.3;

/** Pages one above the other. They follow the finger, and each swipe turns one. */
export function VideoPager({ index, count, isLocked, onTurn, build }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  const placed = useRef<number>(undefined);

  useLayoutEffect(() => {
    const isFirst = placed.current === undefined;
    if (placed.current !== index) slideTo(strip.current!, index, isFirst ? 0 : TURN_MS);
    placed.current = index;
  }, [index]);

  /** Where the strip lay when the finger came. */
  const from = useRef(0);
  const begin = useEffectEvent(() => {
    from.current = topOf(strip.current!);
    if (!isLocked) place(strip.current!, from.current);
  });
  const drag = useEffectEvent(({ y }: Point) => {
    if (isLocked) return;
    const element = strip.current!;
    const top = from.current + y;
    const lowest = -(count - 1) * element.clientHeight;
    const free = Math.min(0, Math.max(lowest, top));
    place(element, free + (top - free) * RESISTANCE);
  });
  const release = useEffectEvent((speed: Point | undefined) => {
    if (isLocked) return;
    const element = strip.current!;
    const way = topOf(element) + index * element.clientHeight;
    const step = stepFor(way / element.clientHeight, speed?.y ?? 0);
    const next = Math.min(count - 1, Math.max(0, index + step));
    placed.current = next;
    slideTo(element, next, TURN_MS);
    if (next !== index) onTurn(next);
  });

  useEffect(
    () =>
      trackFingers(strip.current!, {
        begin: () => begin(),
        move: ({ travel }) => drag(travel),
        end: (speed) => release(speed),
      }),
    [],
  );

  const near = [index - 1, index, index + 1].filter((at) => at >= 0 && at < count);
  return (
    <div ref={strip} className={styles.strip}>
      {near.map((at) => (
        <div key={at} className={styles.page} style={{ top: `${at * 100}%` }} inert={at !== index}>
          {build(at)}
        </div>
      ))}
    </div>
  );
}

/** One page at most, in the finger's direction. `way` is what was dragged, in pages. */
function stepFor(way: number, speed: number): -1 | 0 | 1 {
  if (Math.abs(speed) >= FLING) return speed < 0 ? 1 : -1;
  if (Math.abs(way) < DRAG_SHARE) return 0;
  return way < 0 ? 1 : -1;
}

function slideTo(element: HTMLElement, index: number, milliseconds: number): void {
  element.style.transition = `transform ${milliseconds}ms cubic-bezier(0.2, 0.7, 0.2, 1)`;
  element.style.transform = `translateY(${-index * 100}%)`;
}

function place(element: HTMLElement, top: number): void {
  element.style.transition = "none";
  element.style.transform = `translateY(${top}px)`;
}

const topOf = (element: HTMLElement) => new DOMMatrix(getComputedStyle(element).transform).m42;
