/*
 * Keeps a `FieldText` for as long as the field is mounted, and hands it the current rules after
 * each render.
 */
import { type Ref, type RefObject, useImperativeHandle, useLayoutEffect, useRef } from "react";
import { FieldText, type TextElement, type TextRules } from "./FieldText";

/** Give the field the returned ref. */
export function useFieldText<Field extends TextElement>(
  rules: TextRules,
  ref: Ref<Field> | undefined,
): RefObject<Field | null> {
  const field = useRef<Field>(null);
  const text = useRef<FieldText>(undefined);
  useImperativeHandle(ref, () => field.current!);

  useLayoutEffect(() => {
    const shown = (text.current = new FieldText(field.current!));
    return () => shown.end();
  }, []);
  // Has no dependencies, so that it runs after each render. It must follow the effect above, which
  // creates the `FieldText`.
  useLayoutEffect(() => text.current!.update(rules));
  return field;
}
