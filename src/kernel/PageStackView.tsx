import { observer } from "mobx-react-lite";
import {
  type AnimationEvent,
  type ComponentType,
  type MouseEvent,
  type ReactNode,
  useLayoutEffect,
  useRef,
} from "react";
import { PageContext } from "./PageContext";
import type { PageEntry } from "./PageEntry";
import type { PageStack } from "./PageStack";
import styles from "./PageStackView.module.css";

interface Props {
  stack: PageStack;
  /** Wraps each page, to catch what goes wrong inside it. */
  Frame: ComponentType<{ children: ReactNode }>;
}

export const PageStackView = observer(({ stack, Frame }: Props) =>
  [...stack.entries, ...stack.leaving].map((entry) => (
    <PageLayer key={entry.key} stack={stack} entry={entry}>
      <Frame>{entry.content.build(entry.content.visit)}</Frame>
    </PageLayer>
  )),
);

/** How close together, in time and in pixels, the two halves of a double tap are. */
const DOUBLE_TAP_MS = 350;
const DOUBLE_TAP_PIXELS = 24;

let lastTap = { layer: "", time: -Infinity, x: 0, y: 0 };

/** The second half of a double tap is for the layer that took the first, whatever came or went since. */
function keepFromOtherLayers(layer: string, event: MouseEvent): void {
  const { timeStamp: time, clientX: x, clientY: y } = event;
  const isSecond =
    time - lastTap.time < DOUBLE_TAP_MS &&
    Math.hypot(x - lastTap.x, y - lastTap.y) < DOUBLE_TAP_PIXELS;
  if (isSecond && layer !== lastTap.layer) {
    event.preventDefault();
    event.stopPropagation();
  } else lastTap = { layer, time, x, y };
}

interface LayerProps {
  stack: PageStack;
  entry: PageEntry;
  children: ReactNode;
}

const PageLayer = observer(({ stack, entry, children }: LayerProps) => {
  const layer = useRef<HTMLDivElement>(null);
  const leaving = stack.leaving.includes(entry);
  const onTop = entry === stack.top;
  useFocusOnTop(layer, onTop);

  function onAnimationEnd(event: AnimationEvent) {
    if (event.target !== layer.current) return;
    if (leaving) stack.forget(entry);
    else entry.settle();
  }

  return (
    <div
      ref={layer}
      className={styles[entry.content.kind]}
      data-transition={entry.content.transition}
      data-phase={leaving ? "leaving" : entry.settled ? "shown" : "arriving"}
      data-covered={!leaving && stack.isCovered(entry)}
      inert={!onTop}
      tabIndex={-1}
      onAnimationEnd={onAnimationEnd}
      onClickCapture={(event) => keepFromOtherLayers(entry.key, event)}
    >
      <PageContext value={entry}>{children}</PageContext>
    </div>
  );
});

/** Keyboard and screen reader follow the page on top, and find their place again when they return. */
function useFocusOnTop(layer: React.RefObject<HTMLDivElement | null>, onTop: boolean) {
  const lastFocused = useRef<Element | null>(null);

  useLayoutEffect(() => {
    const element = layer.current;
    if (!onTop || !element) return;
    const target = lastFocused.current instanceof HTMLElement ? lastFocused.current : element;
    // A field may have taken the focus as it appeared.
    if (!element.contains(document.activeElement)) target.focus({ preventScroll: true });
    const remember = (event: FocusEvent) => (lastFocused.current = event.target as Element);
    element.addEventListener("focusin", remember);
    return () => element.removeEventListener("focusin", remember);
  }, [layer, onTop]);
}
