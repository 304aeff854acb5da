import type { GenerationResult } from "../api/generation";
import { Destination } from "../kernel/Destination";
import type { WorkKind } from "./GenerationModel";
import type { OneShot } from "./oneShot";
import type { Recipe } from "./recipe";

export interface ResultVisit {
  readonly kind: WorkKind;
  readonly taskNumber?: string | undefined;
  /** A request to the AI that this page sends. */
  readonly oneShot?: OneShot;
  readonly works?: readonly GenerationResult[];
  /** Why the run has failed for good. After a reload the page shows this, and doesn't send the run again. */
  readonly refusal?: string;
  readonly prompt: string;
  readonly recipe: Recipe;
  /**
   * The kind of form from which the work comes, by the name that posts use. For a work from the assets page
   * this is a guess.
   */
  readonly generationType: "scene_painting" | "scene_video" | "ai_photo" | "text_to_video";
  readonly isFromAssets?: boolean;
}

export const resultPage = new Destination<ResultVisit>(() => "/create/result");
