/*
 * The returned ref must sit on the element for `id`; the effect runs after mounting, when the ref
 * is filled.
 */
import { useEffect, useRef } from "react";
import type { ScriptEditor } from "../ScriptEditor";

export function useScrollWhenAdded(editor: ScriptEditor, id: string) {
  const place = useRef<HTMLElement>(null);
  useEffect(() => {
    if (editor.isNewest(id)) place.current?.scrollIntoView({ block: "center", behavior: "smooth" });
  }, [editor, id]);
  return place;
}
