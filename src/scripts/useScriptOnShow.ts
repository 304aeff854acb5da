import { useEffect } from "react";
import { usePage, useReturn } from "../kernel/PageContext";
import type { ScriptWork } from "./ScriptWork";

/**
 * To be used by each page that shows a script. When the person comes back to the page, it loads what other
 * devices have changed.
 */
export function useScriptOnShow(work: ScriptWork | undefined): void {
  const page = usePage();
  useEffect(() => work?.gate.showOn(page), [work, page]);
  useReturn(() => void work?.catchUp());
}
