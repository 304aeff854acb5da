import { concatVideos, generateShotImages, generateShotVideo } from "../../../api/shots";
import { generateSceneShots } from "../../../api/scripts/scriptGeneration";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import type { KeptRequestKey } from "../../../kernel/RequestKey";
import { changePart } from "../../../scripts/changePart";
import { hasPicture } from "../shotRules";
import { changeShot, findShot } from "./changeShot";
import type { Wish } from "./Wish";
import type { Brief } from "./writeBrief";

/** Several orders that are fulfilled one after the other. */
export interface Batch {
  /** A new batch with the same id takes the place of the former. */
  readonly id: string;
  /** What it is for. Other orders only prepare these, and aren't counted. */
  readonly kind: Wish["kind"];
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
  readonly key: string;
  readonly wish: Wish;
  readonly batch?: Batch | undefined;
  /** Marks of what the person knew to go when they ordered it. Without any it is to make what is missing. */
  readonly agreed?: readonly string[] | undefined;
  /** What the server was asked for, from the moment on when it may have heard of it. */
  readonly brief?: Brief | undefined;
  /** By it the server knows the same brief when it comes again. */
  readonly once?: KeptRequestKey;
  /** Of the server's task, once there is one: then it is paid. */
  readonly taskNumber?: string;
  /** When that began, in milliseconds since 1970. */
  readonly taskBegunAt?: number;
  /** Why it stands still. */
  readonly failure?: string | undefined;
  /** Whether nothing is expected of it any more: the same wish again is a new order. */
  readonly isOver?: boolean;
}

export interface Made {
  readonly urls: readonly string[];
  readonly shots?: readonly ShotModel[];
  /** Of the task that will bring them. */
  readonly taskId?: string | undefined;
}

export async function submit(brief: Brief, once: string): Promise<Made> {
  switch (brief.kind) {
    case "shots":
      return { urls: [], shots: await generateSceneShots(brief.sceneId, once) };
    case "picture":
      return generateShotImages(brief.request, once);
    case "clip":
      return generateShotVideo(brief.request, once);
    case "film":
      return { urls: [await concatVideos(brief.clipUrls, brief.episodeId, once)] };
  }
}

/** The script without what comes anew. */
export function clearFor(script: ScriptModel, wish: Wish): ScriptModel {
  switch (wish.kind) {
    case "shots":
      return changePart(script, wish.sceneId, { shots: [] });
    case "picture":
      return changeShot(script, wish, { generatedImages: [], selectedImageUrl: undefined });
    case "clip":
      return changeShot(script, wish, { generatedVideoUrl: undefined });
    case "film":
      return changePart(script, wish.episodeId, { finalVideoUrl: undefined });
  }
}

/** Gives the script with what was made, or as it is where that has no place any more. */
export function putInto(script: ScriptModel, brief: Brief, { urls, shots }: Made): ScriptModel {
  const [url] = urls;
  switch (brief.kind) {
    case "shots":
      return changePart(script, brief.sceneId, { shots });
    case "picture":
      return changeShot(script, shotOf(brief), {
        generatedImages: urls,
        selectedImageUrl: url,
        imageRatio: brief.request.ratio,
        imageGenerationStatus: "completed",
      });
    case "clip": {
      const shot = findShot(script, shotOf(brief));
      // It was made from a picture: a shot without one was planned anew meanwhile.
      if (!shot || !hasPicture(shot)) return script;
      return changeShot(script, shotOf(brief), {
        generatedVideoUrl: url,
        videoImageUrl: brief.request.selectedImageUrl,
        videoRatio: brief.request.ratio,
        videoGenerationStatus: "completed",
      });
    }
    case "film":
      return changePart(script, brief.episodeId, {
        finalVideoUrl: url,
        finalVideoClips: brief.clipUrls,
      });
  }
}

const shotOf = ({ request, about }: Extract<Brief, { request: object }>) => ({ ...request, about });
