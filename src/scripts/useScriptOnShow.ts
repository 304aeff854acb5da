import { useEffect } from "react";
import { usePage, useReturn } from "../kernel/PageContext";
import type { ScriptWork } from "./ScriptWork";

/**
 * For each page that shows a script: questions about the script can appear there. When the person comes back
 * to the page, it loads what other devices have changed.
 */
export function useScriptOnShow(work: ScriptWork | undefined): void {
  const page = usePage();
  useEffect(() => work?.gate.showOn(page), [work, page]);
  useReturn(() => void work?.catchUp());
}
