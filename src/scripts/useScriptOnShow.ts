import { useEffect } from "react";
import { usePage, useReturn } from "../kernel/PageContext";
import type { ScriptWork } from "./ScriptWork";

/** For each page that shows a script: whoever comes back to it sees what other devices have done, too. */
export function useScriptOnShow(work: ScriptWork | undefined): void {
  const page = usePage();
  useEffect(() => work?.gate.showOn(page), [work, page]);
  useReturn(() => void work?.catchUp());
}
