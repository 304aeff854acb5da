/*
 * Defines the form page for each kind of work and the data a visit to it can carry. A visit may
 * bring a post's recipe, ready media, or a form that was kept earlier.
 */
import { Destination } from "../kernel/Destination";
import type { KeptRequestKey } from "../kernel/RequestKey";
import type { WorkKind } from "./GenerationModel";
import type { Remembered } from "./FormMemory";
import type { RunMedia, RunSettings } from "./GenerationJob";
import type { Recipe } from "./recipe";

export interface FormVisit extends Remembered<KeptForm> {
  /** The post whose settings are used. */
  readonly original?: {
    readonly postId: string;
    readonly title: string;
    readonly coverUrl: string;
  };
  readonly recipe?: Recipe;
  readonly media?: RunMedia;
}

export interface KeptForm {
  readonly modelId: string;
  readonly settings: RunSettings;
  readonly media: RunMedia;
  readonly key: KeptRequestKey;
}

/**
 * The Record type demands a page for each kind, so callers can index it without a check.
 */
export const formPages: Record<WorkKind, Destination<FormVisit>> = {
  image: new Destination(() => "/create/image-gen"),
  video: new Destination(() => "/create/video-gen"),
};
