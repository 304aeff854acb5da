import type { GenerationResult } from "../api/generation";
import { Destination } from "../kernel/Destination";
import type { WorkKind } from "./GenerationModel";
import type { OneShot } from "./oneShot";
import type { Recipe } from "./recipe";

/** A run whose results are awaited, or works that are there. */
export interface ResultVisit {
  readonly kind: WorkKind;
  /** Of the run, for asking how it stands. */
  readonly taskNumber?: string | undefined;
  /** A run that is still to be asked for, and answers with its results. */
  readonly oneShot?: OneShot;
  readonly works?: readonly GenerationResult[];
  /** Why that run was refused: a reload asks for no other. */
  readonly refusal?: string;
  readonly prompt: string;
  readonly recipe: Recipe;
  /** Which of the app's ways of generating it was, as posts name it. */
  readonly generationType: "scene_painting" | "scene_video" | "ai_photo" | "text_to_video";
  readonly isFromAssets?: boolean;
}

export const resultPage = new Destination<ResultVisit>(() => "/create/result");
