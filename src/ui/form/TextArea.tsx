/*
 * Shows a text area that is as high as its text, with its typing handled by `useFieldText`.
 * Browsers without `field-sizing` need measuring, which happens after each render and when the
 * width changes.
 */
import { type ComponentProps, useLayoutEffect } from "react";
import type { TextRules } from "./FieldText";
import styles from "./TextArea.module.css";
import { useFieldText } from "./useFieldText";

type Props = TextRules &
  Omit<ComponentProps<"textarea">, keyof TextRules | "onChange" | "maxLength">;

export function TextArea(props: Props) {
  const { ref, value, onText, limit, isOneLine, refusal, className = "", ...textarea } = props;
  const field = useFieldText({ value, onText, limit, isOneLine, refusal }, ref);

  useLayoutEffect(() => (GROWS_BY_ITSELF ? undefined : followWidth(field.current!)), [field]);
  // Has no dependency list on purpose, since any render may bring another text.
  useLayoutEffect(() => {
    if (!GROWS_BY_ITSELF) fitHeight(field.current!);
  });

  return <textarea rows={1} {...textarea} ref={field} className={`${styles.text} ${className}`} />;
}

const GROWS_BY_ITSELF = globalThis.CSS?.supports("field-sizing", "content");

/** Makes the field as high as its text. The parent keeps its height meanwhile, or the page would scroll. */
function fitHeight(field: HTMLTextAreaElement): void {
  const around = field.parentElement!;
  around.style.minHeight = `${around.offsetHeight}px`;
  // `scrollHeight` is never below `clientHeight`, so without this the field could grow but not
  // shrink.
  field.style.height = "0";
  const missing = field.scrollHeight - field.clientHeight;
  // Fits either box sizing. With 16 pixels of padding, no border and 48 of text, `missing` is 64 -
  // 16 = 48, which gives 48 for a content box and 16 + 48 = 64 for a border box.
  field.style.height = `${parseFloat(getComputedStyle(field).height) + missing}px`;
  around.style.minHeight = "";
}

function followWidth(field: HTMLTextAreaElement): () => void {
  let width = 0;
  const observer = new ResizeObserver(() => {
    // `fitHeight` changes the size too, which calls the observer again. Comparing widths ends that
    // circle.
    if (field.clientWidth === width) return;
    width = field.clientWidth;
    fitHeight(field);
  });
  observer.observe(field);
  return () => observer.disconnect();
}
