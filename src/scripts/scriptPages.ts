import { Destination } from "../kernel/Destination";

interface ScriptVisit {
  /** None begins a new script. */
  readonly projectId?: string;
  readonly scriptId?: string;
}

/** Where a script is written: its chat with the assistant, and the script itself. */
export const scriptPage = new Destination<ScriptVisit>(() => "/director/script-creation");

/** Where a written script becomes pictures and videos. */
export const productionPage = new Destination<ScriptVisit>(
  () => "/director/script-post-production",
);
