/*
 * Orders pictures and videos from the server, asks how a task stands, stores a chosen picture and
 * joins videos into one. Each ordering function builds a body with the server's field names and
 * hands it to `generate`, which posts it with the caller's `once` and a long timeout. From the
 * reply come addresses, a task number or both; a reply with neither becomes an error. Nothing is
 * kept between calls, so callers hold the task number themselves if they want to ask about it with
 * `getTaskStatus`.
 */
import { RecordReader } from "../kernel/RecordReader";
import type { PlainFile } from "./PlainFile";
import { perform, requestRecord, requestReply, segment } from "./request";
import { serverIdOf } from "./scripts/ScriptLinks";
import { emptyAnswer, ORDER_TIMEOUT_MS, readImages, taskNumberIn } from "./tasks";

interface Generated {
  /**
   * May be empty, but then `taskId` is set, as `generate` throws when a reply has neither.
   */
  readonly urls: readonly string[];
  readonly taskId?: string;
}

interface TaskState {
  /** "completed", "failed", or any other word while the task is running. */
  readonly status: string;
  readonly resultUrl: string | undefined;
  readonly errorMessage: string | undefined;
}

export interface ShotImageRequest {
  readonly sceneId: string;
  readonly shotNumber: number;
  readonly visualDescription: string;
  /** Such as "9:16". */
  readonly ratio: string;
  /** Pictures of faces that the result should show, in the order in which the description names them. */
  readonly referenceImageUrls?: readonly string[];
}

export interface ShotVideoRequest {
  readonly sceneId: string;
  readonly shotNumber: number;
  readonly selectedImageUrl: string;
  readonly actionDescription?: string;
  readonly ratio: string;
}

export interface UniversalImageRequest {
  readonly prompt: string;
  readonly width: number;
  readonly height: number;
  readonly count: number;
  readonly pictures?: readonly PlainFile[];
  readonly multiImageMode?: string;
  readonly sequentialImageGeneration?: string;
  readonly sequentialImageGenerationOptions?: Readonly<Record<string, unknown>>;
  /** How much the result may differ from the given picture, up to 1. */
  readonly strength?: number;
}

export interface UniversalVideoRequest {
  readonly prompt: string;
  /** In seconds. */
  readonly duration: number;
  readonly resolution: string;
  readonly ratio: string;
  readonly pictures?: readonly PlainFile[];
}

/**
 * How many bytes are turned into text at a time, since browsers limit the number of arguments of a function.
 */
const MOST_ARGUMENTS = 10_000;
const UNIVERSAL_VIDEO_MODEL = "doubao-seedance-1-0-pro-250528";

export async function generateUniversalImage(
  job: UniversalImageRequest,
  once: string,
): Promise<Generated> {
  // Without pictures `picture` is undefined, and so are both picture fields of the body. One
  // picture goes into `image_base64` alone; of three, `others` holds two, so all three go into
  // `image_base64_list` in their given order.
  const [picture, ...others] = await asBase64(job.pictures);
  return generate("/api/v1/universal-ai/generate-image", once, {
    prompt: job.prompt,
    image_base64: others.length === 0 ? picture : undefined,
    image_base64_list: others.length > 0 ? [picture, ...others] : undefined,
    multi_image_mode: job.multiImageMode,
    sequential_image_generation: job.sequentialImageGeneration,
    sequential_image_generation_options: job.sequentialImageGenerationOptions,
    width: job.width,
    height: job.height,
    watermark: true,
    strength: job.strength,
    n: job.count,
  });
}

export async function generateUniversalVideo(
  job: UniversalVideoRequest,
  once: string,
): Promise<Generated> {
  const sources = await asBase64(job.pictures);
  // Without pictures this is empty, and the body then has undefined for `images` instead of an
  // empty list.
  const images = sources.map((source) => ({ type: "base64", source, role: "first_frame" }));
  return generate("/api/v1/universal-ai/generate-video", once, {
    prompt: job.prompt,
    model: UNIVERSAL_VIDEO_MODEL,
    images: images.length > 0 ? images : undefined,
    duration: job.duration,
    resolution: job.resolution,
    ratio: job.ratio,
    watermark: true,
    motion_intensity: 0.5,
  });
}

export function generateShotImages(job: ShotImageRequest, once: string): Promise<Generated> {
  // Empty addresses must go before the faces are counted. Of "", "a" and "b" two remain, so
  // `reference_image_url` is "a" and the list holds both; with "a" alone only the single field is
  // set.
  const faces = job.referenceImageUrls?.filter(Boolean) ?? [];
  const body = {
    scene_id: serverIdOf(job.sceneId),
    shot_number: job.shotNumber,
    visual_description: job.visualDescription,
    shot_type: "medium_shot",
    style: "cinematic",
    ratio: job.ratio,
    scene_context: "场景分镜图片生成",
    reference_image_url: faces[0],
    reference_image_urls: faces.length > 1 ? faces : undefined,
  };
  // The last argument replaces the general text of `generate`, and shows only if the reply gives
  // no reason of its own.
  return generate("/api/v1/ai/shot/generate-images", once, body, "所有图片生成失败");
}

export function generateShotVideo(job: ShotVideoRequest, once: string): Promise<Generated> {
  // An empty action description or ratio becomes undefined here, so neither is sent as empty text.
  return generate("/api/v1/ai/shot/generate-video", once, {
    scene_id: serverIdOf(job.sceneId),
    shot_number: job.shotNumber,
    selected_image_url: job.selectedImageUrl,
    shot_type: "medium_shot",
    duration: 5,
    action_description: job.actionDescription || undefined,
    ratio: job.ratio || undefined,
    resolution: "720p",
  });
}

export async function getTaskStatus(taskId: string, signal?: AbortSignal): Promise<TaskState> {
  const task = await requestRecord("GET", `/api/v1/ai/task/${segment(taskId)}/status`, { signal });
  return {
    status: task.text("status"),
    resultUrl: task.filledText("oss_video_url", "video_url", "result_url"),
    errorMessage: task.filledText("error_message", "error"),
  };
}

export async function saveSelectedImage(
  sceneId: string,
  shotNumber: number,
  selectedImageUrl: string,
): Promise<void> {
  // The values travel in the query, not in a body.
  await perform("POST", "/api/v1/ai/shot/save-selected-image", {
    query: {
      scene_id: serverIdOf(sceneId),
      shot_number: shotNumber,
      selected_image_url: selectedImageUrl,
    },
  });
}

export async function concatVideos(
  videoUrls: readonly string[],
  episodeId: string,
  once?: string,
): Promise<string> {
  // Repeats the same name for each video, in the order in which they are joined: videos a and b
  // give `video_urls=a&video_urls=b`, then the episode. Building it this way also escapes the
  // addresses, so that a `&` within one doesn't split it.
  const query = new URLSearchParams(videoUrls.map((url) => ["video_urls", url]));
  query.append("episode_id", serverIdOf(episodeId));
  const path = `/api/v1/oss/concat-videos?${query}`;
  const options = { once, timeoutMs: ORDER_TIMEOUT_MS };
  const reply = new RecordReader(await requestReply("POST", path, options));
  const url = reply.inner("data").filledText("output_url");
  // Both are needed: a code of 200 without an address is as much a failure as an address under
  // another code. The error prefers the reason in the reply to the text given here.
  if (reply.value("code") !== 200 || !url) throw emptyAnswer(reply.source, "视频拼接失败");
  return url;
}

/**
 * Reads the pictures side by side but gives the texts in the order of the pictures. If one can't
 * be read, the whole order fails before anything is posted.
 */
function asBase64(pictures: readonly PlainFile[] = []): Promise<string[]> {
  return Promise.all(
    pictures.map(async (picture) => {
      // `btoa` takes text in which each character stands for one byte, so the bytes are first
      // turned into such text.
      const bytes = new Uint8Array(await picture.arrayBuffer());
      let text = "";
      // 25,000 bytes take three rounds, starting at 0, 10,000 and 20,000; the last one gets the
      // remaining 5,000, as `subarray` stops at the end. An empty file takes no round and gives
      // empty text.
      for (let at = 0; at < bytes.length; at += MOST_ARGUMENTS)
        text += String.fromCharCode(...bytes.subarray(at, at + MOST_ARGUMENTS));
      return btoa(text);
    }),
  );
}

async function generate(
  path: string,
  once: string,
  body: object,
  emptyText = "未获取到生成结果，请稍后重试",
): Promise<Generated> {
  // The whole reply is kept, not just its `data`: addresses may stand beside `data`, and the error
  // needs the code and message around it.
  const reply = await requestReply("POST", path, { body, once, timeoutMs: ORDER_TIMEOUT_MS });
  const whole = new RecordReader(reply);
  const urls = readUrls(whole.inner("data").or(whole));
  const taskId = taskNumberIn(reply);
  if (urls.length > 0 || taskId) return { urls, taskId };
  throw emptyAnswer(reply, emptyText);
}

function readUrls(record: RecordReader): readonly string[] {
  // A picture that failed becomes empty text and is dropped below, so an order that failed in part
  // still gives the pictures that succeeded.
  const shots = record.list("generated_images", (image) =>
    image.flag("success") ? image.text("image_url") : "",
  );
  const images = [...shots.filter(Boolean), ...readImages(record)];
  if (images.length > 0) return images;

  // Reached only if there are no pictures in a list. An address goes before embedded data, which
  // is wrapped into a data address so that callers get an address either way.
  const url = record.filledText("video_url", "result_url", "url");
  const base64 = record.filledText("b64_json");
  if (url) return [url];
  return base64 ? [`data:image/jpeg;base64,${base64}`] : [];
}
