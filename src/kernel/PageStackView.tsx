import { observer } from "mobx-react-lite";
import { type ComponentType, type ReactNode, useEffect, useLayoutEffect, useRef } from "react";
import { PageContext } from "./PageContext";
import type { PageEntry } from "./PageEntry";
import type { PageStack } from "./PageStack";
import styles from "./PageStackView.module.css";
import { tapGuard } from "./TapGuard";

interface Props {
  stack: PageStack;
  /** Wraps each page, to catch errors inside it. */
  Frame: ComponentType<{ children: ReactNode }>;
}

export const PageStackView = observer(({ stack, Frame }: Props) => {
  useEffect(() => tapGuard.watch(), []);
  // Tells the tap guard when another page or overlay shows, and again when the closing one is gone.
  useLayoutEffect(() => tapGuard.noteChange(), [stack.top, stack.leaving.length]);

  return [...stack.entries, ...stack.leaving].map((entry) => (
    <PageLayer key={entry.key} stack={stack} entry={entry}>
      <Frame>{entry.isBuilt && entry.content.build(entry.content.visit)}</Frame>
    </PageLayer>
  ));
});

/** Fields whose text counts as begun work. A search field's doesn't, since it is soon typed again. */
const FIELDS = "textarea, input:not([type=search], [type=checkbox], [type=radio], [type=range])";

/** Fields that the phone may fill in again by itself. */
const REMEMBERED = "[autocomplete]:not([autocomplete=off], [autocomplete=new-password])";

type TextElement = HTMLInputElement | HTMLTextAreaElement;

const fieldsIn = (layer: Element) => [...layer.querySelectorAll<TextElement>(FIELDS)];

const holdsText = (layer: Element) => fieldsIn(layer).some(({ value }) => value.trim() !== "");

const holdsTyped = (layer: Element) =>
  fieldsIn(layer).some((field) => field.value !== field.defaultValue && !field.matches(REMEMBERED));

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

  useEffect(() => {
    entry.followFields(() => holdsTyped(layer.current!));
    return entry.stayWhile(() => holdsText(layer.current!));
  }, [entry]);
  useEffect(() => {
    if (leaving) void endOfAnimations(layer.current!).then(() => stack.forget(entry));
    else if (!entry.settled) void endOfAnimations(layer.current!).then(() => entry.settle());
  }, [stack, entry, leaving]);

  return (
    <div
      ref={layer}
      className={styles[entry.content.kind]}
      data-phase={leaving ? "leaving" : entry.settled ? "shown" : "arriving"}
      data-covered={!leaving && stack.isCovered(entry)}
      inert={!onTop}
      tabIndex={-1}
    >
      <PageContext value={entry}>{children}</PageContext>
    </div>
  );
});

function endOfAnimations(layer: Element): Promise<unknown> {
  return Promise.allSettled(layer.getAnimations().map(({ finished }) => finished));
}

function useFocusOnTop(layer: React.RefObject<HTMLDivElement | null>, onTop: boolean) {
  const lastFocused = useRef<HTMLElement | null>(null);

  useLayoutEffect(() => {
    const element = layer.current;
    if (!onTop || !element) return;
    // Gives the focus back to the element that had it last, or else to the page's layer.
    for (const target of [lastFocused.current, element])
      if (!element.contains(document.activeElement)) target?.focus({ preventScroll: true });
    const stopWaiting = passToHeading(element);
    const remember = (event: FocusEvent) => (lastFocused.current = event.target as HTMLElement);
    element.addEventListener("focusin", remember);
    return () => {
      stopWaiting();
      element.removeEventListener("focusin", remember);
    };
  }, [layer, onTop]);
}

/** The elements that name the page, the dialog or the post. */
const HEADING = ["h1", "[role=dialog]", "article[aria-label]"]
  .map((kind) => `${kind}:not([inert] *)`)
  .join();

/**
 * Passes the focus on from the page's layer to its heading as soon as that is there, so that screen readers
 * read it out.
 */
function passToHeading(layer: HTMLElement): () => void {
  const pass = () => {
    const isWaiting = document.activeElement === layer;
    const heading = layer.querySelector<HTMLElement>(HEADING);
    if (isWaiting && !heading) return;
    waiting.disconnect();
    if (!isWaiting || !heading) return;
    heading.tabIndex = -1;
    heading.focus({ preventScroll: true });
  };
  const waiting = new MutationObserver(pass);
  waiting.observe(layer, { childList: true, subtree: true });
  pass();
  return () => waiting.disconnect();
}
