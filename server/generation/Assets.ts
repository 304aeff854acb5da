import { randomUUID } from "node:crypto";
import type { ShotPlace } from "./ShotPlace";
import type { Source } from "../aiStandIn/painter/jobs";
import type { StyleName } from "../aiStandIn/painter/styles";
import type { AskedPage } from "../pageOf";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

/** A person or thing that a picture is to show: by the address of a picture, by name, or by looks. */
export type StoredSource =
  | { readonly url: string; readonly isFace?: boolean; readonly words?: string }
  | Exclude<Source, { readonly bytes: Uint8Array }>;

/** A picture or video that somebody wants made. */
export interface Work {
  readonly type: "image" | "video";
  readonly prompt: string;
  /** 0 if the video takes the shape of its first frame. */
  readonly width: number;
  readonly height: number;
  /** How many pictures. */
  readonly count: number;
  readonly model?: string;
  /** All settings of the form, so that the same can be made again. */
  readonly params: Readonly<Record<string, unknown>>;
  /** The app's page on which somebody can try again after a failure. Scripts show their failures themselves. */
  readonly form?: string;
  /** The shot of a script that the video is for. */
  readonly shot?: ShotPlace & { readonly ratio: string };
  /** The part of the prompt that says what to show, if it says other things too. */
  readonly seen?: string;
  /** The id of the place that the picture shows. Pictures with the same id show the same place. */
  readonly setting?: string;
  readonly sources?: readonly StoredSource[];
  /** Repaints the picture that the person sent: how far the result may differ from it, up to 1. */
  readonly strength?: number | undefined;
  /** The model's own style, for prompts that ask for none. */
  readonly manner?: StyleName | undefined;
  /** The resolution of a video, such as "720p". */
  readonly resolution?: string;
  readonly seconds?: number;
  /** The addresses of a video's first and last picture, and of the voice that speaks in it. */
  readonly frames?: {
    readonly first?: string | undefined;
    readonly last?: string | undefined;
    readonly voice?: string | undefined;
  };
  readonly effect?: string | undefined;
}

export interface Asset {
  readonly id: string;
  readonly accountId: string;
  readonly taskId: string;
  readonly type: Work["type"];
  readonly url: string;
  readonly thumbnailUrl: string;
  readonly width: number;
  readonly height: number;
  readonly prompt: string;
  readonly model: string;
  readonly params: Work["params"];
  readonly createdAt: number;
  readonly seconds?: number | undefined;
  /** Whether the owner has deleted the asset. Posts and scripts go on showing it. */
  readonly isRemoved?: boolean;
}

/** One finished picture or video. `Origin` is what it shares with the others of its task. */
export type Result = Pick<Asset, "type" | "url" | "thumbnailUrl" | "width" | "height" | "seconds">;
type Origin = Omit<Asset, keyof Result | "id">;

/** The pictures and videos that the AI has made for people. */
export class Assets {
  private readonly assets: Collection<Asset>;

  constructor(store: Store) {
    this.assets = store.collection("assets");
  }

  /** One page of somebody's assets, the newest first. */
  of(accountId: string, asked: AskedPage, type?: Asset["type"]) {
    return this.assets.page({ accountId, isRemoved: null, type }, asked);
  }

  /** The results of a task, also deleted ones: the page that waits for the task still asks how it ended. */
  madeBy(taskId: string): Asset[] {
    return this.assets.where("taskId", taskId);
  }

  addMade(
    accountId: string,
    taskId: string,
    { prompt, params, model = "" }: Work,
    results: readonly Result[],
    createdAt: number,
  ): Asset[] {
    return this.add(results, { accountId, taskId, prompt, params, model, createdAt });
  }

  add(results: readonly Result[], origin: Origin): Asset[] {
    const assets = results.map((result) => ({ id: randomUUID(), ...origin, ...result }));
    for (const asset of assets) this.assets.put(asset);
    return assets;
  }

  remove(accountId: string, id: string): void {
    const asset = this.assets.get(id);
    if (asset?.accountId !== accountId || asset.isRemoved) throw new Refusal(404, "素材不存在");
    this.assets.put({ ...asset, isRemoved: true });
  }
}

/** An asset as the API gives it. */
export function assetRecord(asset: Asset) {
  const createdAt = new Date(asset.createdAt).toISOString();
  return {
    id: asset.id,
    user_id: asset.accountId,
    asset_type: asset.type,
    asset_url: asset.url,
    thumbnail_url: asset.thumbnailUrl,
    title: "",
    description: asset.prompt,
    ai_model: asset.model,
    ai_task_id: asset.taskId,
    generation_params: { ...asset.params, prompt: asset.prompt },
    duration_seconds: asset.seconds ?? null,
    width: asset.width,
    height: asset.height,
    created_at: createdAt,
    updated_at: createdAt,
  };
}
