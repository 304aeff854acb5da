import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef } from "react";
import { type FingerMove, type Point, trackFingers } from "../../ui/trackFingers";
import { turnByKeys } from "./turnByKeys";
import styles from "./VideoPager.module.css";

interface Props {
  index: number;
  count: number;
  /** Something on the page needs the fingers for itself. */
  isLocked: boolean;
  onTurn: (index: number) => void;
  /** The finger begins to pull in a page, and may yet let it go. */
  onAim: (index: number) => void;
  build: (index: number) => ReactNode;
}

/** So much of a page, slowly dragged, turns it. */
const DRAG_SHARE = 0.06;
/** In pixels per second. */
const FLING = 160;
const TURN_MS = 260;
/** Beyond the first and the last page the finger pulls against a spring. */
const RESISTANCE = 0.3;

/** What a finger travels before the strip goes along, in pixels: so it begins without a jump. */
const SLACK = 8;

/** One finger's hold on the strip. */
interface Drag {
  /** Where the strip lay, in pixels. */
  readonly from: number;
  /** The way of the finger's first move: 1 down, -1 up, 0 sideways, which means something else. */
  direction?: number;
}

/** Pages one above the other. They follow the finger, and each swipe turns one. */
export function VideoPager({ index, count, isLocked, onTurn, onAim, build }: Props) {
  const strip = useRef<HTMLDivElement>(null);
  const placed = useRef<number>(undefined);
  const drag = useRef<Drag>(undefined);

  useLayoutEffect(() => {
    const isFirst = placed.current === undefined;
    if (placed.current !== index) slideTo(strip.current!, index, isFirst ? 0 : TURN_MS);
    placed.current = index;
  }, [index]);

  const turn = useEffectEvent((step: number) => {
    const next = Math.min(count - 1, Math.max(0, index + step));
    placed.current = next;
    slideTo(strip.current!, next, TURN_MS);
    if (next !== index) onTurn(next);
  });

  /** The strip stops under the finger, also on its way to another page. */
  const take = useEffectEvent(() => {
    if (isLocked) return;
    const from = topOf(strip.current!);
    drag.current = { from };
    place(strip.current!, from);
  });

  const follow = useEffectEvent(({ travel }: FingerMove) => {
    const held = drag.current;
    if (!held) return;
    if (held.direction === undefined) {
      held.direction = directionOf(travel);
      const target = index - held.direction;
      if (target >= 0 && target < count) onAim(target);
    }
    if (held.direction === 0) return;
    const top = held.from + travel.y - held.direction * SLACK;
    const lowest = -(count - 1) * strip.current!.clientHeight;
    const free = Math.min(0, Math.max(lowest, top));
    place(strip.current!, free + (top - free) * RESISTANCE);
  });

  const release = useEffectEvent((speed: Point = { x: 0, y: 0 }, travel: Point) => {
    const held = drag.current;
    drag.current = undefined;
    if (!held) return;
    const { direction = directionOf(travel) } = held;
    const way = (held.from + travel.y) / strip.current!.clientHeight + index;
    turn(direction && stepFor(travel.y, way, speed.y));
  });

  useEffect(() => {
    const letGo = trackFingers(strip.current!, {
      begin: () => take(),
      move: (move) => follow(move),
      end: (speed, travel) => release(speed, travel),
    });
    const stopKeys = turnByKeys(strip.current!, (step) => turn(step));
    return () => {
      letGo();
      stopKeys();
    };
  }, []);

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

const directionOf = ({ x, y }: Point) => (Math.abs(x) > Math.abs(y) ? 0 : Math.sign(y));

/**
 * One page at most, in the finger's direction; none for a finger that has come back. `way` is where the
 * strip lies beside its page, in pages.
 */
function stepFor(travel: number, way: number, speed: number): number {
  if (Math.abs(speed) >= FLING) return speed * travel > 0 ? -Math.sign(speed) : 0;
  return way * travel > 0 && Math.abs(way) >= DRAG_SHARE ? -Math.sign(travel) : 0;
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
