import {
  type ReactNode,
  useDeferredValue,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
} from "react";
import styles from "./FingerPager.module.css";
import { type FingerMove, type Point, trackFingers } from "./trackFingers";
import { type Axis, turnByKeys } from "./turnByKeys";

interface Props {
  axis: Axis;
  index: number;
  count: number;
  mayTurn: () => boolean;
  onTurn: (index: number) => void;
  /** Called when a finger begins to drag towards another page. The finger may still turn back. */
  onAim?: (index: number) => void;
  /** Called when the first page is pulled down far enough and released, as for a refresh. */
  onPullDown?: () => void;
  /** Called when somebody tries to turn past the last page. */
  onPullUp?: () => void;
  build: (index: number) => ReactNode;
}

/** A slow drag over this share of a page turns it. */
const DRAG_SHARE = 0.06;
/** Even a short swipe turns the page if it has at least this speed, in pixels per second. */
const FLING = 160;
/** Past the first or last page, the strip moves only this share of the finger's way. */
const RESISTANCE = 0.3;
/** How far the finger must move for `onPullDown`, in pixels. */
const PULL = 120;
/** The strip stays this many pixels behind the finger, so that it doesn't jump when it begins to follow. */
const SLACK = 8;

const ZERO: Point = { x: 0, y: 0 };

interface Drag {
  /** Where the strip was when the finger came down, in pixels. */
  readonly from: number;
  /** The direction of the finger's first move, as `directionOf` gives it. */
  direction?: number;
}

/** Pages side by side or one above the other. They follow the finger, and each swipe turns at most one. */
export function FingerPager({
  axis,
  index,
  count,
  mayTurn,
  onTurn,
  onAim,
  onPullDown,
  onPullUp,
  build,
}: Props) {
  const strip = useRef<HTMLDivElement>(null);
  const placed = useRef<number>(undefined);

  useLayoutEffect(() => {
    const isFirst = placed.current === undefined;
    if (placed.current !== index) slideTo(strip.current!, axis, index, isFirst ? "0s" : undefined);
    placed.current = index;
    if (!isFirst) passFocus(strip.current!);
  }, [axis, index]);

  const drag = useRef<Drag>(undefined);

  const turn = useEffectEvent((step: number) => {
    const next = Math.min(count - 1, Math.max(0, index + step));
    placed.current = next;
    slideTo(strip.current!, axis, next);
    if (next !== index) onTurn(next);
    else if (step > 0) onPullUp?.();
  });

  const take = useEffectEvent(() => {
    if (!mayTurn()) return;
    const from = placeOf(strip.current!, axis);
    drag.current = { from };
    // Stops the strip under the finger, even while it is sliding to another page.
    place(strip.current!, axis, from);
  });

  const release = useEffectEvent((speed: Point = ZERO, travel: Point) => {
    const held = drag.current;
    drag.current = undefined;
    if (!held) return;
    const { direction = directionOf(axis, travel) } = held;
    const way = (held.from + travel[axis]) / lengthOf(strip.current!, axis) + index;
    if (index === 0 && direction === 1 && travel[axis] >= PULL) onPullDown?.();
    turn(direction && stepFor(travel[axis], way, speed[axis]));
  });

  const follow = useEffectEvent(({ travel, fingers }: FingerMove) => {
    const held = drag.current;
    if (!held) return;
    if (fingers > 1) return release(undefined, ZERO);
    if (held.direction === undefined) {
      held.direction = directionOf(axis, travel);
      const target = index - held.direction;
      if (held.direction !== 0 && target >= 0 && target < count) onAim?.(target);
    }
    if (held.direction === 0) return;
    const target = held.from + travel[axis] - held.direction * SLACK;
    const last = -(count - 1) * lengthOf(strip.current!, axis);
    const free = Math.min(0, Math.max(last, target));
    place(strip.current!, axis, free + (target - free) * RESISTANCE);
  });

  useEffect(() => {
    const letGo = trackFingers(strip.current!, {
      begin: () => take(),
      move: (move) => follow(move),
      end: (speed, travel) => release(speed, travel),
    });
    const stopKeys = turnByKeys(strip.current!, axis, (step) => turn(step));
    return () => {
      letGo();
      stopKeys();
    };
  }, [axis]);

  // Renders a new neighbouring page later, when there is time, so that it doesn't delay the swipe.
  const middle = useDeferredValue(index);
  const near = [...new Set([middle - 1, middle, middle + 1, index])].filter(
    (at) => at >= 0 && at < count,
  );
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

/** Takes the focus along to the new page, so that screen readers read out its title. */
function passFocus(strip: HTMLElement): void {
  const { activeElement, body } = document;
  // The body has the focus if the former page is gone already, as after quick turns.
  if (activeElement !== body && !strip.contains(activeElement)) return;
  strip.querySelector<HTMLElement>("article:not([inert] *)")?.focus({ preventScroll: true });
}

/**
 * Gives 1 for a move towards the previous page and -1 towards the next. Gives 0 for a move across `axis`,
 * which turns no page.
 */
function directionOf(axis: Axis, travel: Point): number {
  const across = travel[axis === "x" ? "y" : "x"];
  return Math.abs(across) > Math.abs(travel[axis]) ? 0 : Math.sign(travel[axis]);
}

/** Gives 1 to turn to the next page, -1 to the previous one, and 0 to stay. `way` is in pages. */
function stepFor(travel: number, way: number, speed: number): number {
  if (Math.abs(speed) >= FLING) return speed * travel > 0 ? -Math.sign(speed) : 0;
  return way * travel > 0 && Math.abs(way) >= DRAG_SHARE ? -Math.sign(travel) : 0;
}

function slideTo(element: HTMLElement, axis: Axis, index: number, time = "var(--slide)"): void {
  element.style.transition = `transform ${time} cubic-bezier(0.2, 0.7, 0.2, 1)`;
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
