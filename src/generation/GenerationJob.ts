/*
 * Turns a form's settings and media into a run that the server accepts, then prices or sends it.
 * `pictureJob` and `videoJob` pass the settings through `fitSettings` themselves, so settings
 * chosen for another model can be given to them as they are. The result carries its `kind`, by
 * which `priceOf` and `sendJob` pick the matching call. Nothing is stored here, and the given
 * settings are never changed.
 */
import {
  generateImage,
  generateVideo,
  getUserLimitImage,
  getUserLimitVideo,
  type ImageRun,
  type VideoRun,
} from "../api/generation";
import type { PaidDecision } from "../kernel/Decision";
import { type Choices, type GenerationModel, type Need, shapeOf } from "./GenerationModel";

/**
 * What the person wishes for. The values may stem from another model, so they count only after
 * `fitSettings`.
 */
export interface RunSettings {
  readonly prompt: string;
  /**
   * The value of one of the model's choices, which can say more than the shape, such as "9:16-2K".
   */
  readonly ratio?: string | undefined;
  /** The width in pixels, which tells apart several sizes with the same ratio. */
  readonly width?: number | undefined;
  readonly resolution?: string | undefined;
  /** In seconds. */
  readonly duration?: number | undefined;
  /** How many pictures. */
  readonly count: number;
  /** The value of an `EffectSceneItem`. */
  readonly scene?: string | undefined;
  readonly watermark: boolean;
  /** The post whose settings the person has started from. */
  readonly postId?: string | undefined;
}

/**
 * Generic, so that a form can hold its own kind of item in each place until `mapMedia` turns them
 * into addresses.
 */
interface Media<One> {
  readonly references: readonly One[];
  readonly firstFrame?: One | undefined;
  readonly lastFrame?: One | undefined;
  readonly audio?: One | undefined;
}

/** The media of a run, by their addresses. In a form these may also be paths of files on the phone. */
export type RunMedia = Media<string>;

/**
 * Items for which `placeOf` returns undefined are left out: three references of which one has no
 * place give a list of two, in the same order. A single medium becomes undefined instead.
 */
export function mapMedia<One>(
  { references, firstFrame, lastFrame, audio }: Media<One>,
  placeOf: (one: One) => string | undefined,
): RunMedia {
  return {
    references: references.flatMap((one) => placeOf(one) ?? []),
    firstFrame: firstFrame && placeOf(firstFrame),
    lastFrame: lastFrame && placeOf(lastFrame),
    audio: audio && placeOf(audio),
  };
}

export type GenerationJob =
  | { readonly kind: "image"; readonly run: ImageRun }
  | { readonly kind: "video"; readonly run: VideoRun };

/** The width and height to use if the model doesn't set a size. */
const USUAL_SIZES: Readonly<Record<string, readonly [number, number]>> = {
  "3:4": [1728, 2304],
  "16:9": [2560, 1440],
  "9:16": [1440, 2560],
};
/**
 * For shapes that the table above lacks, such as 1:1.
 */
const USUAL_SIZE = [2048, 2048] as const;

/**
 * Returns a copy in which each choice is one that the model offers. A wish that isn't offered
 * gives way to the usual value, and a ratio first to one of the same shape. An unknown scene
 * becomes the model's first one, or undefined if it has none. With at most 4 pictures, a count of
 * 8 becomes 4, and 0 becomes 1.
 */
export function fitSettings(settings: RunSettings, model: GenerationModel): RunSettings {
  const { scenes, mostPictures } = model;
  const scene = scenes.find(({ value }) => value === settings.scene) ?? scenes[0];
  return {
    ...settings,
    ratio: offered(model.ratios, settings.ratio) ?? sameShape(model, settings),
    resolution: offered(model.resolutions, settings.resolution) ?? model.resolutions.usual,
    duration: offered(model.durations, settings.duration) ?? model.durations.usual,
    count: Math.min(Math.max(settings.count, 1), mostPictures),
    scene: scene?.value,
  };
}

export function pictureJob(
  model: GenerationModel,
  settings: RunSettings,
  media: RunMedia,
): GenerationJob {
  const { prompt, ratio, count, watermark, postId } = fitSettings(settings, model);
  const choice = model.ratios.all.find(({ value }) => value === ratio);
  // `||` and not `??`, so that an empty shape also leads to the upright size.
  const [usualWidth, usualHeight] = USUAL_SIZES[shapeOf(ratio) || "9:16"] ?? USUAL_SIZE;
  // Takes width and height from the same source, first the chosen ratio and then the model. One
  // that lacks either of them, or has a zero, is passed over, so the two never get mixed.
  const sized = [choice, model].find((each) => each?.width && each.height);
  const run = {
    model: model.wireName,
    prompt,
    width: sized?.width ?? usualWidth,
    height: sized?.height ?? usualHeight,
    taskCount: count,
    referenceImageUrls: media.references.slice(0, model.mostReferences),
    watermark,
    postId,
  };
  return { kind: "image", run };
}

export function videoJob(
  model: GenerationModel,
  settings: RunSettings,
  media: RunMedia,
): GenerationJob {
  // The scene is looked up again because the settings hold only its value, while its own
  // resolution and duration are needed below. These go before the person's choice: a scene of 5
  // seconds stays at 5 even if 10 were chosen.
  const fitted = fitSettings(settings, model);
  const scene = model.scenes.find(({ value }) => value === fitted.scene);
  const run = {
    model: model.wireName,
    prompt: fitted.prompt,
    resolution: scene?.resolution ?? fitted.resolution ?? "720p",
    duration: scene?.duration ?? fitted.duration ?? 5,
    ratio: fitted.ratio,
    firstFrameUrl: taken(model.firstFrame, media.firstFrame),
    lastFrameUrl: taken(model.lastFrame, media.lastFrame),
    audioUrl: taken(model.audio, media.audio),
    referenceImageUrls: media.references.slice(0, model.mostReferences),
    effectScene: scene?.value,
    watermark: fitted.watermark,
    postId: fitted.postId,
  };
  return { kind: "video", run };
}

/** The price in whole points. */
export function priceOf({ kind, run }: GenerationJob): Promise<number> {
  // Only these values affect the price that is asked for. A change of prompt, ratio or media needs
  // no new request.
  return kind === "image"
    ? getUserLimitImage(run.model, run.taskCount)
    : getUserLimitVideo(run.duration, run.model, run.resolution);
}

/** Returns the number of the job's task. */
export function sendJob({ kind, run }: GenerationJob, once: PaidDecision): Promise<string> {
  return kind === "image" ? generateImage(run, once) : generateVideo(run, once);
}

/**
 * Drops a medium that the model doesn't take, which may be left in the form from another model. A
 * required one that is absent passes as undefined.
 */
function taken(need: Need, url: string | undefined): string | undefined {
  return need === "none" ? undefined : url;
}

/**
 * Undefined means that the model doesn't offer the wish, so callers add their fallback with `??`.
 */
function offered<Value>({ all }: Choices<Value>, wished: Value | undefined): Value | undefined {
  return all.find(({ value }) => value === wished)?.value;
}

/**
 * Prefers the choice with the wished width among those of the same shape, then the first of that
 * shape, then the model's usual ratio. So "9:16-2K" becomes "9:16" in a model that has only the
 * plain one.
 */
function sameShape({ ratios }: GenerationModel, { ratio, width }: RunSettings): string | undefined {
  const same = ratios.all.filter(({ value }) => shapeOf(value) === shapeOf(ratio));
  return (same.find((each) => each.width === width) ?? same[0])?.value ?? ratios.usual;
}
