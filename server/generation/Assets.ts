import { randomUUID } from "node:crypto";
import type { ShotPlace } from "./ShotPlace";
import type { Source } from "../aiStandIn/painter/jobs";
import type { StyleName } from "../aiStandIn/painter/styles";
import type { AskedPage } from "../pageOf";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

/** Who or what shall be seen: by an address, by name, or by their looks. */
export type StoredSource =
  | { readonly url: string; readonly isFace?: boolean; readonly words?: string }
  | Exclude<Source, { readonly bytes: Uint8Array }>;

/** What someone asked to have made. */
export interface Work {
  readonly type: "image" | "video";
  readonly prompt: string;
  /** 0 for a video with the shape of its first frame. */
  readonly width: number;
  readonly height: number;
  /** How many pictures. */
  readonly count: number;
  readonly model?: string;
  /** All that was chosen, for making the same again. */
  readonly params: Readonly<Record<string, unknown>>;
  /** The app's page where somebody may try again if it fails. What is made for a script says so there. */
  readonly form?: string;
  /** The shot of a script that the video is for. */
  readonly shot?: ShotPlace & { readonly ratio: string };
  /** What there is to see, where the prompt also says other things. */
  readonly seen?: string;
  /** Where it happens: pictures from there show the same place. */
  readonly setting?: string;
  readonly sources?: readonly StoredSource[];
  /** Paints the person's own picture anew: how far it may go from it, up to 1. */
  readonly strength?: number | undefined;
  /** How the model paints when the words ask for no style. */
  readonly manner?: StyleName | undefined;
  /** Of a video, such as "720p". */
  readonly resolution?: string;
  readonly seconds?: number;
  /** Addresses of pictures that a video begins and ends with, and of what is said in it. */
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
  /** How long a video lasts. */
  readonly seconds?: number | undefined;
  /** Its owner no longer has it among their assets. Posts and scripts go on showing the work. */
  readonly isRemoved?: boolean;
}

/** One picture or video, and what it shares with those made in the same go. */
export type Result = Pick<Asset, "type" | "url" | "thumbnailUrl" | "width" | "height" | "seconds">;
type Origin = Omit<Asset, keyof Result | "id">;

/** The pictures and videos that people had made. */
export class Assets {
  private readonly assets: Collection<Asset>;

  constructor(store: Store) {
    this.assets = store.collection("assets");
  }

  /** The newest first. */
  of(accountId: string, asked: AskedPage, type?: Asset["type"]) {
    return this.assets.page({ accountId, isRemoved: null, type }, asked);
  }

  /** Also what was removed since: whoever has waited for the task still wants to know how it ended. */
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
