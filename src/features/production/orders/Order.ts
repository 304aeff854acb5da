import {
  concatVideos,
  generateShotImages,
  generateShotVideo,
  type ShotImageRequest,
  type ShotVideoRequest,
} from "../../../api/shots";
import { generateSceneShots } from "../../../api/scripts/scriptGeneration";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import { changePart } from "../../../scripts/changePart";
import { changeShot } from "./changeShot";

/** What somebody wants made, as it goes to the server. */
export type Wish =
  | { readonly kind: "shots"; readonly sceneId: string }
  | { readonly kind: "picture"; readonly request: ShotImageRequest }
  | { readonly kind: "clip"; readonly request: ShotVideoRequest }
  | { readonly kind: "film"; readonly episodeId: string; readonly clipUrls: readonly string[] };

/** Several orders that are fulfilled one after the other. */
export interface Batch {
  /** A new batch with the same id takes the place of the former. */
  readonly id: string;
  /** What is going on. */
  readonly title: string;
  /** With those that were there already. */
  readonly size: number;
  /** What to say in the end, if all went well. */
  readonly success: string;
  /** Goes before the numbers, if not. */
  readonly partly: string;
}

/** Plain data, since it outlives the page. */
export interface Order {
  /** By it the server knows the same order when it comes again. */
  readonly key: string;
  readonly wish: Wish;
  readonly batch?: Batch | undefined;
  /** Of the server's task, once there is one: then it is paid. */
  readonly taskNumber?: string;
  /** Why it stands still. */
  readonly failure?: string | undefined;
  /** Whether nothing will come of it any more, and nothing was paid for it. */
  readonly isOver?: boolean;
}

interface Made {
  readonly urls: readonly string[];
  readonly shots?: readonly ShotModel[];
  /** Of the task that will bring them. */
  readonly taskId?: string | undefined;
}

export const shotPlace = (kind: "picture" | "clip", sceneId: string, shotNumber: number) =>
  `${kind} ${sceneId} ${shotNumber}`;

/** The same for two wishes of which one makes the other needless. */
export function placeOf(wish: Wish): string {
  if (wish.kind === "shots") return `shots ${wish.sceneId}`;
  if (wish.kind === "film") return `film ${wish.episodeId}`;
  return shotPlace(wish.kind, wish.request.sceneId, wish.request.shotNumber);
}

export async function submit(wish: Wish, once: string): Promise<Made> {
  switch (wish.kind) {
    case "shots":
      return { urls: [], shots: await generateSceneShots(wish.sceneId, once) };
    case "picture":
      return generateShotImages(wish.request, once);
    case "clip":
      return generateShotVideo(wish.request, once);
    case "film":
      return { urls: [await concatVideos(wish.clipUrls, wish.episodeId, once)] };
  }
}

/** Gives the script with what was made. */
export function putInto(script: ScriptModel, wish: Wish, { urls, shots }: Made): ScriptModel {
  const [url] = urls;
  switch (wish.kind) {
    case "shots":
      return changePart(script, wish.sceneId, { shots });
    case "picture":
      return changeShot(script, wish.request, {
        generatedImages: urls,
        selectedImageUrl: url,
        imageGenerationStatus: "completed",
      });
    case "clip":
      return changeShot(script, wish.request, {
        generatedVideoUrl: url,
        videoImageUrl: wish.request.selectedImageUrl,
        videoRatio: wish.request.ratio,
        videoGenerationStatus: "completed",
      });
    case "film":
      return changePart(script, wish.episodeId, { finalVideoUrl: url });
  }
}
