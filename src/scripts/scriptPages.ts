import { Destination } from "../kernel/Destination";

/** Without either id it begins a new script. */
export interface ScriptVisit {
  /** From a page that has shown the script. */
  readonly projectId?: string;
  readonly scriptId?: string;
}

/** Where a script is written: its chat with the assistant, and the script itself. */
export const scriptPage = new Destination<ScriptVisit>(() => "/director/script-creation");

export interface ProductionVisit extends ScriptVisit {
  /** From 0 to 3: faces, shots, clips, film. */
  readonly initialTab?: number;
}

/** Where a written script becomes pictures and videos. */
export const productionPage = new Destination<ProductionVisit>(
  () => "/director/script-post-production",
);
