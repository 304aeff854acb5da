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

type Place = Pick<MouseEvent, "clientX" | "clientY">;

/** In pixels, how far apart the two halves of a double tap may be. */
const UNSTEADINESS = 24;

const isSamePlace = (one: Place, other: Place) =>
  Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY) < UNSTEADINESS;

/** Whichever layer it was on. */
let lastTap: Place = { clientX: -UNSTEADINESS, clientY: -UNSTEADINESS };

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

  /** While a sheet goes, the second half of a double tap on it is not for what lies below. */
  function keepFromSecondTap(event: MouseEvent) {
    const isSecond = isSamePlace(event, lastTap);
    lastTap = { clientX: event.clientX, clientY: event.clientY };
    if (!isSecond || stack.leaving.every(({ isPage }) => isPage)) return;
    event.preventDefault();
    event.stopPropagation();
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
      onClickCapture={keepFromSecondTap}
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
