/*
 * Lists and deletes the pictures and videos made for a person. Pages come from the server as loose
 * records, which are turned into assets with a fallback for missing covers, kinds and dates.
 * Deletion uses the same list to find out whether an asset is still there.
 */
import { now } from "../kernel/clock";
import type { Decision } from "../kernel/Decision";
import { type Page, pageOfTotal } from "../kernel/PagedList";
import type { RecordReader } from "../kernel/RecordReader";
import { deleteSurely, isListed } from "./deleteSurely";
import { perform, requestRecord, segment } from "./request";

export type AssetType = "image" | "video";

/** A picture or video that the AI made for the person. */
export interface UserAsset {
  readonly id: string;
  readonly assetType: AssetType;
  readonly assetUrl: string;
  /** Empty when there is none. */
  readonly thumbnailUrl: string;
  /**
   * What to show in a list: the thumbnail, or else the asset itself, which for a video is the
   * film's address.
   */
  readonly displayUrl: string;
  readonly title: string;
  readonly description?: string;
  readonly generationParams?: GenerationParams;
  readonly aiTaskId?: string;
  readonly durationSeconds?: number;
  readonly width: number;
  readonly height: number;
  readonly createdAt: Date;
}

interface GenerationParams {
  readonly prompt?: string;
  /**
   * The whole map as the server sent it, including the prompt.
   */
  readonly raw: Readonly<Record<string, unknown>>;
}

const PAGE_SIZE = 40;

/** The newest first. */
export async function getUserAssets(page: number, type?: AssetType): Promise<Page<UserAsset>> {
  // Without a type, both pictures and videos are asked for.
  const query = { page, limit: PAGE_SIZE, asset_type: type };
  const record = await requestRecord("GET", "/api/v1/user-assets/list", { query });
  const total = record.optionalInteger("total");
  return pageOfTotal(record.list("assets", readUserAsset), { page, size: PAGE_SIZE, total });
}

export async function deleteAsset(id: string, once: Decision): Promise<void> {
  const remove = () => perform("DELETE", `/api/v1/user-assets/${segment(id)}`, { once });
  // Hands over the request together with a check that looks the id up in the list. The check asks
  // for no type, so it finds the asset whichever kind it is.
  await deleteSurely(remove, () => isListed(getUserAssets, (asset) => asset.id === id));
}

export function readUserAsset(record: RecordReader): UserAsset {
  const params = record.inner("generation_params");
  // The picture from which a video was made, deep within the parameters of its task.
  const firstFrame = params.inner("task_param").inner("image_url").text("first_frame");
  const assetUrl = record.text("asset_url");
  // `||` and not `??`, because a missing cover may be empty text. With a thumbnail of "" and a
  // first frame of "frame", both `thumbnailUrl` and `displayUrl` become "frame"; with neither,
  // `thumbnailUrl` is "" and `displayUrl` falls back to `assetUrl`.
  const thumbnailUrl = record.text("thumbnail_url") || firstFrame;
  // A kind other than "video" is taken for an image, and an asset without a date gets the present
  // time, so it looks newly made.
  return {
    id: record.text("id"),
    assetType: record.text("asset_type") === "video" ? "video" : "image",
    assetUrl,
    thumbnailUrl,
    displayUrl: thumbnailUrl || assetUrl,
    title: record.text("title"),
    description: record.optionalText("description"),
    generationParams: record.value("generation_params") ? readGenerationParams(params) : undefined,
    aiTaskId: record.optionalText("ai_task_id"),
    durationSeconds: record.optionalInteger("duration_seconds"),
    width: record.integer("width"),
    height: record.integer("height"),
    createdAt: record.date("created_at") ?? new Date(now()),
  };
}

function readGenerationParams(record: RecordReader): GenerationParams {
  return {
    prompt: record.optionalText("prompt"),
    raw: record.source,
  };
}
