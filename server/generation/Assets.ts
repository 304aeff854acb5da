import { randomUUID } from "node:crypto";
import type { ShotPlace } from "./Footage";
import { CLIP_SECONDS, clipFor } from "../media/clips";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";

/** What someone asked to have made. */
export interface Work {
  readonly type: "image" | "video";
  readonly prompt: string;
  readonly width: number;
  readonly height: number;
  /** How many pictures. */
  readonly count: number;
  readonly model?: string;
  /** All that was chosen, for making the same again. */
  readonly params: Readonly<Record<string, unknown>>;
  /** The shot of a script that the video is for. */
  readonly shot?: ShotPlace;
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
  /** How long a video lasts; without it, as long as those that are made here. */
  readonly seconds?: number | undefined;
}

/** One picture or video, and what it shares with those made in the same go. */
type Result = Pick<Asset, "type" | "url" | "thumbnailUrl" | "width" | "height" | "seconds">;
type Origin = Omit<Asset, keyof Result | "id">;

const PEOPLE = /人像|肖像|人物|照片|男|女|脸/;

/** The pictures and videos that people had made. */
export class Assets {
  private readonly assets: Collection<Asset>;

  constructor(store: Store) {
    this.assets = store.collection("assets");
  }

  /** The newest first. */
  of(accountId: string, type?: string): Asset[] {
    return this.assets
      .where("accountId", accountId)
      .filter((asset) => !type || asset.type === type)
      .toReversed();
  }

  madeBy(taskId: string): Asset[] {
    return this.assets.where("taskId", taskId);
  }

  make(accountId: string, taskId: string, work: Work, createdAt: number): Asset[] {
    const { type, prompt, params, model = "" } = work;
    const origin = { accountId, taskId, prompt, params, model, createdAt };
    const files = type === "video" ? [drawVideo(taskId, work)] : drawPictures(taskId, work);
    return this.add(
      files.map((file) => ({ type, ...file })),
      origin,
    );
  }

  add(results: readonly Result[], origin: Origin): Asset[] {
    const assets = results.map((result) => ({ id: randomUUID(), ...origin, ...result }));
    for (const asset of assets) this.assets.put(asset);
    return assets;
  }

  remove(accountId: string, id: string): void {
    if (this.assets.get(id)?.accountId !== accountId) throw new Refusal(404, "素材不存在");
    this.assets.delete(id);
  }
}

function drawPictures(taskId: string, { prompt, count, width, height }: Work) {
  const subject = PEOPLE.test(prompt) ? "face" : "scene";
  return Array.from({ length: count }, (_, index) => {
    const url = `/media/art/${subject}-${taskId}-${index + 1}.svg?w=${width}&h=${height}`;
    return { url, thumbnailUrl: url, width, height };
  });
}

function drawVideo(taskId: string, work: Work) {
  const { url, coverUrl, width, height } = clipFor(taskId, work.height > work.width);
  return { url, thumbnailUrl: coverUrl, width, height };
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
    duration_seconds: asset.type === "video" ? (asset.seconds ?? CLIP_SECONDS) : null,
    width: asset.width,
    height: asset.height,
    created_at: createdAt,
    updated_at: createdAt,
  };
}
