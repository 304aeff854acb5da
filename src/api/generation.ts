/*
 * Lists the models, asks for prices, and submits and follows the making of pictures and videos. A
 * submission goes through `submit`, which gives a task number, and `getAimodelStatus` is asked
 * with that number until the state is no longer "running". The caller's `PaidDecision` travels
 * along as `once`: the same decision again means the same purchase, a new one means another
 * payment. Replies without a usable price or task number throw, so callers never get an empty
 * value for either.
 */
import type { PaidDecision } from "../kernel/Decision";
import { readList, type RecordReader } from "../kernel/RecordReader";
import { ApiError } from "./ApiError";
import { itemsIn } from "./itemsIn";
import { request, requestRecord, requestReply } from "./request";
import { emptyAnswer, ORDER_TIMEOUT_MS, taskNumberIn } from "./tasks";
import { wholePoints } from "./wholePoints";

/**
 * Type and constant share the name, so `ModelType.video` is a value while `ModelType` as a type
 * allows just "1" and "2".
 */
export type ModelType = (typeof ModelType)[keyof typeof ModelType];
export const ModelType = { video: "1", image: "2" } as const;

interface Run {
  readonly model: string;
  readonly prompt: string;
  readonly referenceImageUrls: readonly string[];
  readonly watermark: boolean;
  /** The post whose settings the person has started from. */
  readonly postId?: string;
}

export interface ImageRun extends Run {
  readonly width: number;
  readonly height: number;
  /** How many pictures. */
  readonly taskCount: number;
}

export interface VideoRun extends Run {
  readonly resolution: string;
  /** In seconds. */
  readonly duration: number;
  /** Unset if the model offers no choice. */
  readonly ratio?: string | undefined;
  /**
   * The following inputs are left out of the request if unset or empty. Some models can't do
   * without them and the server then refuses the run.
   */
  readonly firstFrameUrl?: string;
  readonly lastFrameUrl?: string;
  readonly audioUrl?: string;
  readonly effectScene?: string;
}

export interface GenerationStatus {
  readonly state: "running" | "done" | "failed";
  /**
   * Entries without an address are dropped, so this can be empty even if the state is "done".
   */
  readonly results: readonly GenerationResult[];
  readonly errorMessage?: string;
  /**
   * The server's `generation_params` as they came, with no check of their fields.
   */
  readonly recipe?: Readonly<Record<string, unknown>>;
}

export interface GenerationResult {
  readonly url: string;
  readonly thumbnailUrl?: string;
}

/** The models on offer, each with its settings. */
export async function getLimitConfig(type: ModelType): Promise<readonly RecordReader[]> {
  return fetchModels("/api/v1/config/limit", type);
}

/** Like `getLimitConfig`, but with the retired models. */
export async function getLimitConfigAll(type: ModelType): Promise<readonly RecordReader[]> {
  return fetchModels("/api/v1/config/limit/all", type);
}

/** The price of pictures, in whole points. */
export function getUserLimitImage(model: string, taskCount: number): Promise<number> {
  return fetchCost("/api/v1/user/limit/image", { model, task_num: taskCount });
}

/** The price of a video, in whole points. */
export function getUserLimitVideo(
  duration: number,
  model: string,
  resolution: string,
): Promise<number> {
  return fetchCost("/api/v1/user/limit/video", { model, duration, resolution });
}

/** Gives the task's number, for `getAimodelStatus`. */
export function generateImage(run: ImageRun, once: PaidDecision): Promise<string> {
  // Without reference images the body has no `image_url` at all, and an empty `postId` becomes
  // undefined, so that neither is sent as an empty value.
  const { model, prompt, width, height, referenceImageUrls } = run;
  return submit("/api/v1/aimodel/image", once, {
    model,
    prompt,
    width,
    height,
    ...(referenceImageUrls.length > 0 && { image_url: referenceImageUrls }),
    watermark: run.watermark,
    task_num: run.taskCount,
    post_id: run.postId || undefined,
  });
}

/** Gives the task's number, for `getAimodelStatus`. */
export function generateVideo(run: VideoRun, once: PaidDecision): Promise<string> {
  // A run for a model without a choice of ratio has none set, and is sent with "16:9".
  const { model, prompt, resolution, duration, ratio = "16:9" } = run;
  return submit("/api/v1/aimodel/video", once, {
    model,
    prompt,
    resolution,
    duration,
    ratio,
    image_url: framesOf(run),
    watermark: run.watermark,
    ...(run.audioUrl && { audio_url: run.audioUrl }),
    ...(run.effectScene && { effect_scene: run.effectScene }),
    post_id: run.postId || undefined,
  });
}

/**
 * Gives one snapshot, so the caller has to repeat it. A failed task doesn't throw but comes back
 * as a state with its message; a task that the person doesn't own rejects.
 */
export async function getAimodelStatus(
  taskNumber: string,
  signal?: AbortSignal,
): Promise<GenerationStatus> {
  const options = { query: { task_no: taskNumber }, signal };
  const record = await requestRecord("GET", "/api/v1/aimodel/status", options);
  // Read ahead of the result because it also decides the state: a message can turn an unfinished
  // task into a failed one.
  const errorMessage = record.filledText("error_msg");
  return {
    state: readState(record.text("task_status").toLowerCase(), errorMessage),
    results: record.list("asset_id_list", readGenerationResult).filter(({ url }) => url !== ""),
    errorMessage,
    recipe: record.inner("generation_params").source,
  };
}

/**
 * Finds the list in whatever envelope `itemsIn` knows, and passes the readers on as they are, so
 * callers pick the settings they need.
 */
async function fetchModels(path: string, type: ModelType): Promise<readonly RecordReader[]> {
  const reply = await request("GET", path, { query: { limit_type: type } });
  return readList(itemsIn(reply), (record) => record);
}

async function fetchCost(path: string, body: object): Promise<number> {
  const cost = await request("POST", path, { body });
  // The reply itself must be the number. Even a text such as "12" is refused, so that a price is
  // never guessed.
  if (typeof cost !== "number") throw new ApiError("响应格式错误");
  return wholePoints(cost);
}

async function submit(path: string, once: string, body: object): Promise<string> {
  const reply = await requestReply("POST", path, { body, once, timeoutMs: ORDER_TIMEOUT_MS });
  const taskNumber = taskNumberIn(reply);
  // Without a number the task couldn't be followed, so this counts as a failure although the
  // request went through.
  if (!taskNumber) throw emptyAnswer(reply, "生成失败");
  return taskNumber;
}

/**
 * Videos send their images as an object with a key for each role, where pictures send a plain
 * list. Spreading an unset or empty address adds no key, so a run without images gives `{}`.
 */
function framesOf({ firstFrameUrl, lastFrameUrl, referenceImageUrls }: VideoRun) {
  return {
    ...(firstFrameUrl && { first_frame: firstFrameUrl }),
    ...(lastFrameUrl && { last_frame: lastFrameUrl }),
    ...(referenceImageUrls.length > 0 && { reference_image: referenceImageUrls }),
  };
}

/**
 * Expects the status in lower case. "1" is done even beside a message; with other codes a message
 * means failed. An unknown code without a message, say "queued", counts as running, so callers go
 * on asking.
 */
function readState(status: string, errorMessage: string | undefined): GenerationStatus["state"] {
  if (status === "1") return "done";
  return errorMessage || ["2", "failed", "error"].includes(status) ? "failed" : "running";
}

function readGenerationResult(record: RecordReader): GenerationResult {
  return { url: record.text("asset_url"), thumbnailUrl: record.filledText("thumbnail_url") };
}
