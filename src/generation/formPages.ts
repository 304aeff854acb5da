import { Destination } from "../kernel/Destination";
import type { KeptRequestKey } from "../kernel/RequestKey";
import type { WorkKind } from "./GenerationModel";
import type { Remembered } from "./FormMemory";
import type { RunMedia, RunSettings } from "./GenerationJob";
import type { Recipe } from "./recipe";

/** What the form for pictures or videos opens with. */
export interface FormVisit extends Remembered<KeptForm> {
  /** The post whose settings are used. The person can only add pictures of their own. */
  readonly original?: {
    readonly postId: string;
    readonly title: string;
    readonly coverUrl: string;
  };
  /** The settings of an earlier work. */
  readonly recipe?: Recipe;
  /** The files that the person had added for the earlier work. */
  readonly media?: RunMedia;
}

export interface KeptForm {
  readonly modelId: string;
  readonly settings: RunSettings;
  readonly media: RunMedia;
  readonly key: KeptRequestKey;
}

export const formPages: Record<WorkKind, Destination<FormVisit>> = {
  image: new Destination(() => "/create/image-gen"),
  video: new Destination(() => "/create/video-gen"),
};
