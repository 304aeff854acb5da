/*
 * Gives a ref to attach to an element, which is scrolled smoothly to the middle once mounted if
 * `isNewest` holds.
 */
import { useEffect, useRef } from "react";
import type { ScriptEditor } from "../ScriptEditor";

/** Brings what was just added into sight. */
export function useArrival(editor: ScriptEditor, id: string) {
  const place = useRef<HTMLElement>(null);
  useEffect(() => {
    if (editor.isNewest(id)) place.current?.scrollIntoView({ block: "center", behavior: "smooth" });
  }, [editor, id]);
  return place;
}
