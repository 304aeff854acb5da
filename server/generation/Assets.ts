import { randomUUID } from "node:crypto";
import type { ShotPlace } from "./ShotPlace";
import type { Source } from "../aiStandIn/painter/jobs";
import type { StyleName } from "../aiStandIn/painter/styles";
import type { AskedPage } from "../pageOf";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

export type StoredSource =
  | { readonly url: string; readonly isFace?: boolean; readonly words?: string }
  | Exclude<Source, { readonly bytes: Uint8Array }>;

export interface Work {
  readonly type: "image" | "video";
  readonly prompt: string;
  /** 0 if the video takes the shape of its first frame. */
  readonly width: number;
  readonly height: number;
  readonly count: number;
  readonly model?: string;
  readonly params: Readonly<Record<string, unknown>>;
  /** The app's page on which somebody can try again after a failure. Missing for jobs from scripts. */
  readonly form?: string;
  readonly shot?: ShotPlace & { readonly ratio: string };
  /** The prompt without people's names. */
  readonly seen?: string;
  /** The id of the scene in the script. */
  readonly setting?: string;
  readonly sources?: readonly StoredSource[];
  /** How far a repainted picture may differ from the one that the person sent, from 0 to 1. */
  readonly strength?: number | undefined;
  readonly manner?: StyleName | undefined;
  readonly resolution?: string;
  readonly seconds?: number;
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

export type Result = Pick<Asset, "type" | "url" | "thumbnailUrl" | "width" | "height" | "seconds">;
type Origin = Omit<Asset, keyof Result | "id">;

export class Assets {
  private readonly assets: Collection<Asset>;

  constructor(store: Store) {
    this.assets = store.collection("assets");
  }

  of(accountId: string, asked: AskedPage, type?: Asset["type"]) {
    return this.assets.page({ accountId, isRemoved: null, type }, asked);
  }

  /** The results of a task, even those that their owner has deleted. */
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
