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
  /** Why the `oneShot` has failed for good. After a reload the page shows this, and doesn't send it again. */
  readonly refusal?: string;
  readonly prompt: string;
  readonly recipe: Recipe;
  /** For a work from the assets page this is a guess. */
  readonly generationType: "scene_painting" | "scene_video" | "ai_photo" | "text_to_video";
  readonly isFromAssets?: boolean;
}

export const resultPage = new Destination<ResultVisit>(() => "/create/result");
