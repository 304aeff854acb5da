import type { Decision } from "../../kernel/Decision";
import type { Placement } from "../../media/placement";
import type { PublishScope } from "./createPost";

export const MOST_PICTURES = 9;

/** One picture or video on its way into a post. */
export interface PublishItem {
  /** Its own: uploads and views go by it, wherever it stands in the row. */
  readonly id: string;
  readonly kind: "image" | "video";
  /** Where the phone has the file, such as "/documents/…"; missing for what lies on the server already. */
  readonly path?: string;
  /** Where the server has it; missing until it is uploaded. */
  readonly url?: string;
  /** One of the person's works made with AI. */
  readonly isGenerated?: true;
  /** Of a video, as a path or an address: what its card shows. */
  readonly cover?: string;
  /** For a cover cut from the video itself: from where, so that it can be cut anew. */
  readonly coverCut?: CoverCut;
}

export interface CoverCut {
  /** Which of the frames that the cover editor offers. */
  readonly frame: number;
  /** Where the frame lay behind the window, counted in widths of that window. */
  readonly place: Placement;
}

/** All that the queue needs to publish a post while the person goes on. Plain data, since it outlives the page. */
export interface PublishRequest {
  /** Sent along, so that a repeated request publishes once. */
  readonly once: Decision;
  readonly title: string;
  readonly description: string;
  readonly items: readonly PublishItem[];
  readonly scope: PublishScope;
  /** 0: declared as made by AI; 1: ordinary. */
  readonly isAi: 0 | 1;
  readonly city?: { readonly adcode: string; readonly name: string };
  readonly tagIds: readonly string[];
  /** The campaign that the post takes part in. */
  readonly targetId?: string;
  readonly aiPromptSummary?: Readonly<Record<string, unknown>>;
  /** The editor began with generated works, which can't be exchanged. */
  readonly fromAssets: boolean;
}
