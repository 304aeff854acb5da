import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from "react";
import styles from "./FingerPager.module.css";
import { type FingerMove, type Point, trackFingers } from "./trackFingers";

type Axis = "x" | "y";

interface Props {
  axis: Axis;
  index: number;
  count: number;
  /** False while something on the page needs the fingers for itself. */
  mayTurn: () => boolean;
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

/** Pages side by side or one above the other. They follow the finger, and each swipe turns one. */
export function FingerPager({ axis, index, count, mayTurn, onTurn, build }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  const placed = useRef<number>(undefined);

  useLayoutEffect(() => {
    const isFirst = placed.current === undefined;
    if (placed.current !== index) slideTo(strip.current!, axis, index, isFirst ? 0 : TURN_MS);
    placed.current = index;
  }, [axis, index]);

  /** Where the strip lay when the finger came; none for a finger that does something else. */
  const from = useRef<number>(undefined);
  const isDecided = useRef(false);
  const begin = useEffectEvent(() => {
    isDecided.current = false;
    from.current = mayTurn() ? placeOf(strip.current!, axis) : undefined;
    if (from.current !== undefined) place(strip.current!, axis, from.current);
  });
  const release = useEffectEvent((speed: Point | undefined) => {
    if (from.current === undefined) return;
    from.current = undefined;
    const element = strip.current!;
    const way = placeOf(element, axis) / lengthOf(element, axis) + index;
    const next = Math.min(count - 1, Math.max(0, index + stepFor(way, speed?.[axis] ?? 0)));
    placed.current = next;
    slideTo(element, axis, next, TURN_MS);
    if (next !== index) onTurn(next);
  });
  const drag = useEffectEvent(({ travel, fingers }: FingerMove) => {
    if (fingers > 1 || (!isDecided.current && !isAlong(axis, travel))) release(undefined);
    isDecided.current = true;
    if (from.current === undefined) return;
    const element = strip.current!;
    const target = from.current + travel[axis];
    const last = -(count - 1) * lengthOf(element, axis);
    const free = Math.min(0, Math.max(last, target));
    place(element, axis, free + (target - free) * RESISTANCE);
  });

  useEffect(
    () =>
      trackFingers(strip.current!, {
        begin: () => begin(),
        move: (move) => drag(move),
        end: (speed) => release(speed),
      }),
    [],
  );

  const near = [index - 1, index, index + 1].filter((at) => at >= 0 && at < count);
  const edge = axis === "x" ? "left" : "top";
  return (
    <div ref={strip} className={styles.strip}>
      {near.map((at) => (
        <div
          key={at}
          className={styles.page}
          style={{ [edge]: `${at * 100}%` }}
          inert={at !== index}
        >
          {build(at)}
        </div>
      ))}
    </div>
  );
}

const isAlong = (axis: Axis, { x, y }: Point) =>
  axis === "x" ? Math.abs(x) > Math.abs(y) : Math.abs(y) >= Math.abs(x);

/** One page at most, in the finger's direction. `way` is what was dragged, in pages. */
function stepFor(way: number, speed: number): -1 | 0 | 1 {
  if (Math.abs(speed) >= FLING) return speed < 0 ? 1 : -1;
  if (Math.abs(way) < DRAG_SHARE) return 0;
  return way < 0 ? 1 : -1;
}

function slideTo(element: HTMLElement, axis: Axis, index: number, milliseconds: number): void {
  element.style.transition = `transform ${milliseconds}ms cubic-bezier(0.2, 0.7, 0.2, 1)`;
  element.style.transform = `translate${axis}(${-index * 100}%)`;
}

function place(element: HTMLElement, axis: Axis, offset: number): void {
  element.style.transition = "none";
  element.style.transform = `translate${axis}(${offset}px)`;
}

function placeOf(element: HTMLElement, axis: Axis): number {
  const { m41, m42 } = new DOMMatrix(getComputedStyle(element).transform);
  return axis === "x" ? m41 : m42;
}

const lengthOf = ({ clientWidth, clientHeight }: HTMLElement, axis: Axis) =>
  axis === "x" ? clientWidth : clientHeight;
