import type { Decision } from "../../kernel/Decision";
import type { Placement } from "../../media/placement";
import type { PublishScope } from "./createPost";

export const MOST_PICTURES = 9;

export interface PublishItem {
  readonly id: string;
  readonly kind: "image" | "video";
  /** The path of the file on the phone, such as "/documents/…". Missing if the file is only on the server. */
  readonly path?: string;
  /** The address of the file on the server. Missing until the file is uploaded. */
  readonly url?: string;
  readonly isGenerated?: true;
  /** The cover of a video, as a path or an address. */
  readonly cover?: string;
  readonly coverCut?: CoverCut;
  /** Set if the last upload of this video has failed. */
  readonly hasFailed?: true | undefined;
}

/** A path or an address. Missing for a video without a cover. */
export const pictureOf = ({ kind, cover, path, url }: PublishItem): string | undefined =>
  cover ?? (kind === "image" ? (path ?? url) : undefined);

/** The item that stands for the post. */
export const mainItemOf = (items: readonly PublishItem[]): PublishItem | undefined =>
  items.find(({ kind }) => kind === "video") ?? items[0];

export interface CoverCut {
  /** The index of the frame among those that the cover editor offers. */
  readonly frame: number;
  /** Distances are in widths of the cover. */
  readonly place: Placement;
}

/** Plain data, since the phone stores it. */
export interface PublishRequest {
  readonly once: Decision;
  readonly title: string;
  readonly description: string;
  readonly items: readonly PublishItem[];
  readonly scope: PublishScope;
  /** 0 if the post is marked as made by AI, otherwise 1. */
  readonly isAi: 0 | 1;
  readonly city?: { readonly adcode: string; readonly name: string };
  readonly tagIds: readonly string[];
  /** The id of the campaign that the post takes part in. */
  readonly targetId?: string;
  readonly aiPromptSummary?: Readonly<Record<string, unknown>>;
  /** If set, the works can't be replaced or removed in the editor. */
  readonly fromAssets: boolean;
}
