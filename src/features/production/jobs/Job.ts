import { concatVideos, generateShotImages, generateShotVideo } from "../../../api/shots";
import { generateSceneShots } from "../../../api/scripts/scriptGeneration";
import type { SceneModel } from "../../../api/scripts/SceneModel";
import type { ScriptModel } from "../../../api/scripts/ScriptModel";
import { ShotModel } from "../../../api/scripts/ShotModel";
import type { KeptRequestKey } from "../../../kernel/RequestKey";
import { changePart, findPart } from "../../../scripts/changePart";
import { hasPicture } from "../shotRules";
import { changeShot, findShot } from "./changeShot";
import type { Wish } from "./Wish";
import type { Brief } from "./writeBrief";

export interface Batch {
  readonly id: string;
  /**
   * The progress bar counts only jobs of this kind. The batch may also hold jobs that prepare them, such as
   * new pictures for clips.
   */
  readonly kind: Wish["kind"];
  readonly title: string;
  /** The total, such as 5 for the pictures of a scene with 5 shots. Includes pictures that existed before. */
  readonly size: number;
  readonly success: string;
  /** The beginning of a message. Numbers follow. */
  readonly partly: string;
}

/** Plain data, since jobs are stored on the phone. */
export interface Job {
  readonly key: string;
  readonly wish: Wish;
  /** Jobs with the same lane and kind run one after the other. */
  readonly lane: string;
  readonly batch?: Batch | undefined;
  /** What the job may replace without a further question, as names from `namesOf`. */
  readonly agreed?: readonly string[] | undefined;
  /** Stored before the call to the server, in case the answer gets lost. */
  readonly brief?: Brief | undefined;
  /** The key by which the server recognises a brief that is sent again. */
  readonly once?: KeptRequestKey;
  readonly taskNumber?: string;
  /** In milliseconds since 1970. */
  readonly taskBegunAt?: number;
  /** The result, until it is in the script. */
  readonly made?: Made;
  readonly failure?: string | undefined;
  /** Whether the failure is final. The same wish then gets a new job instead of a retry. */
  readonly isOver?: boolean;
}

export interface Made {
  readonly urls: readonly string[];
  /** Plain data if they were stored on the phone. */
  readonly shots?: readonly Partial<ShotModel>[];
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

/** Returns undefined if the script has no place for the result any more. */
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
      if (isSamePlan(scene.shots, shots)) return script;
      return changePart(script, scene.id, { shots: shots.map((shot) => new ShotModel(shot)) });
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
      // A clip is made from the shot's picture. If the shot has none, it was planned anew.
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

const isSamePlan = (shots: readonly ShotModel[], others: readonly Partial<ShotModel>[]): boolean =>
  shots.length === others.length &&
  shots.every(({ description }, index) => description === others[index]?.description);
