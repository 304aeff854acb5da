/*
 * Lets the script's gate know on which page the work is shown, and catches up on return.
 */
import { useEffect } from "react";
import { usePage, useReturn } from "../kernel/PageContext";
import type { ScriptWork } from "./ScriptWork";

export function useScriptOnShow(work: ScriptWork | undefined): void {
  const page = usePage();
  useEffect(() => work?.gate.showOn(page), [work, page]);
  useReturn(() => void work?.catchUp());
}
