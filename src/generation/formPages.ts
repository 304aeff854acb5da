import { Destination } from "../kernel/Destination";
import type { KeptRequestKey } from "../kernel/RequestKey";
import type { WorkKind } from "./GenerationModel";
import type { Remembered } from "./FormMemory";
import type { RunMedia, RunSettings } from "./GenerationJob";
import type { Recipe } from "./recipe";

/** What a form for pictures or videos begins with. */
export interface FormVisit extends Remembered<KeptForm> {
  /** To make the same as somebody's post: its recipe holds, and only the pictures are the person's own. */
  readonly original?: {
    readonly postId: string;
    readonly title: string;
    readonly coverUrl: string;
  };
  /** What an earlier work was made with. */
  readonly recipe?: Recipe;
  /** What the person had uploaded for it. */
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
