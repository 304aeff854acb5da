import { concatVideos, generateShotImages, generateShotVideo } from "../../../api/shots";
import { generateSceneShots } from "../../../api/scripts/scriptGeneration";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import type { ShotModel } from "../../../api/scripts/ShotModel";
import type { KeptRequestKey } from "../../../kernel/RequestKey";
import { changePart, findPart } from "../../../scripts/changePart";
import { hasPicture } from "../shotRules";
import { changeShot, findShot } from "./changeShot";
import type { Wish } from "./Wish";
import type { Brief } from "./writeBrief";

/** Several jobs that are fulfilled one after the other. */
export interface Batch {
  /** A new batch with the same id takes the place of the former. */
  readonly id: string;
  /** What it is for. Other jobs only prepare these, and aren't counted. */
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
export interface Job {
  readonly key: string;
  readonly wish: Wish;
  /** Those of the same kind in the same lane are fulfilled one after the other. */
  readonly lane: string;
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
  /** Whether nothing is expected of it any more: the same wish again is a new job. */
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

/**
 * Gives the script with what was made, or nothing where that has no place any more. The server may have put
 * it there itself: then what the person has chosen or others have added since stays.
 */
export function putInto(
  script: ScriptModel,
  brief: Brief,
  { urls, shots = [] }: Made,
): ScriptModel | undefined {
  const [url] = urls;
  switch (brief.kind) {
    case "shots": {
      const scene = findPart(script, brief.sceneId) as SceneModel | undefined;
      if (!scene) return undefined;
      return isSamePlan(scene.shots, shots) ? script : changePart(script, scene.id, { shots });
    }
    case "picture": {
      const place = { ...brief.request, about: brief.about };
      const shot = findShot(script, place);
      if (!shot) return undefined;
      const isThere = url !== undefined && shot.generatedImages.includes(url);
      return changeShot(script, place, {
        ...(isThere ? {} : { generatedImages: urls, selectedImageUrl: url }),
        imageRatio: brief.request.ratio,
        imageGenerationStatus: "completed",
      });
    }
    case "clip": {
      const place = { ...brief.request, about: brief.about };
      const shot = findShot(script, place);
      // It was made from a picture: a shot without one was planned anew meanwhile.
      if (!shot || !hasPicture(shot)) return undefined;
      return changeShot(script, place, {
        generatedVideoUrl: url,
        videoImageUrl: brief.request.selectedImageUrl,
        videoRatio: brief.request.ratio,
        videoGenerationStatus: "completed",
      });
    }
    case "film":
      if (!findPart(script, brief.episodeId)) return undefined;
      return changePart(script, brief.episodeId, {
        finalVideoUrl: url,
        finalVideoClips: brief.clipUrls,
      });
  }
}

const isSamePlan = (shots: readonly ShotModel[], others: readonly ShotModel[]): boolean =>
  shots.length === others.length &&
  shots.every(({ description }, index) => description === others[index]?.description);
