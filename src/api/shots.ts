import { isRecord, RecordReader } from "../kernel/RecordReader";
import { ApiError, errorText } from "./ApiError";
import type { PlainFile } from "./PlainFile";
import { request, requestReply, segment } from "./request";
import { requestRecord } from "./requestRecord";
import { serverIdOf } from "./scripts/ScriptLinks";
import { readImages, taskNumberIn } from "./tasks";

/** What a generation gave at once, or the task that will bring it. */
export interface Generated {
  readonly urls: readonly string[];
  readonly taskId?: string;
}

export interface TaskState {
  /** "completed", "failed", or another word for what still runs. */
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
  /** Faces to keep, in the order in which the description names them. */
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
  /** How many pictures. */
  readonly count: number;
  readonly pictures?: readonly PlainFile[];
  readonly multiImageMode?: string;
  readonly sequentialImageGeneration?: string;
  readonly sequentialImageGenerationOptions?: Readonly<Record<string, unknown>>;
  /** How far the result may go from the picture, up to 1. */
  readonly strength?: number;
}

export interface UniversalVideoRequest {
  readonly prompt: string;
  /** In seconds. */
  readonly duration: number;
  readonly resolution: string;
  readonly ratio: string;
  /** The film begins with them. */
  readonly pictures?: readonly PlainFile[];
}

/** Some of these calls answer only when the work is done. */
const TIMEOUT_MS = 320_000;
/** No browser refuses so many. */
const MOST_ARGUMENTS = 10_000;
const UNIVERSAL_VIDEO_MODEL = "doubao-seedance-1-0-pro-250528";

export async function generateUniversalImage(
  order: UniversalImageRequest,
  once: string,
): Promise<Generated> {
  const [picture, ...others] = await asTexts(order.pictures);
  return generate("/api/v1/universal-ai/generate-image", once, {
    prompt: order.prompt,
    image_base64: others.length === 0 ? picture : undefined,
    image_base64_list: others.length > 0 ? [picture, ...others] : undefined,
    multi_image_mode: order.multiImageMode,
    sequential_image_generation: order.sequentialImageGeneration,
    sequential_image_generation_options: order.sequentialImageGenerationOptions,
    width: order.width,
    height: order.height,
    watermark: true,
    strength: order.strength,
    n: order.count,
  });
}

export async function generateUniversalVideo(
  order: UniversalVideoRequest,
  once: string,
): Promise<Generated> {
  const sources = await asTexts(order.pictures);
  const images = sources.map((source) => ({ type: "base64", source, role: "first_frame" }));
  return generate("/api/v1/universal-ai/generate-video", once, {
    prompt: order.prompt,
    model: UNIVERSAL_VIDEO_MODEL,
    images: images.length > 0 ? images : undefined,
    duration: order.duration,
    resolution: order.resolution,
    ratio: order.ratio,
    watermark: true,
    motion_intensity: 0.5,
  });
}

export function generateShotImages(order: ShotImageRequest, once: string): Promise<Generated> {
  const faces = order.referenceImageUrls?.filter(Boolean) ?? [];
  return generate("/api/v1/ai/shot/generate-images", once, {
    scene_id: serverIdOf(order.sceneId),
    shot_number: order.shotNumber,
    visual_description: order.visualDescription,
    shot_type: "medium_shot",
    style: "cinematic",
    ratio: order.ratio,
    scene_context: "场景分镜图片生成",
    reference_image_url: faces[0],
    reference_image_urls: faces.length > 1 ? faces : undefined,
  });
}

export function generateShotVideo(order: ShotVideoRequest, once: string): Promise<Generated> {
  return generate("/api/v1/ai/shot/generate-video", once, {
    scene_id: serverIdOf(order.sceneId),
    shot_number: order.shotNumber,
    selected_image_url: order.selectedImageUrl,
    shot_type: "medium_shot",
    duration: 5,
    action_description: order.actionDescription || undefined,
    ratio: order.ratio || undefined,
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
  await request("POST", "/api/v1/ai/shot/save-selected-image", {
    query: {
      scene_id: serverIdOf(sceneId),
      shot_number: shotNumber,
      selected_image_url: selectedImageUrl,
    },
  });
}

/** Joins an episode's videos, in their order, and gives the address of the whole. */
export async function concatVideos(
  videoUrls: readonly string[],
  episodeId: string,
  once?: string,
): Promise<string> {
  const query = new URLSearchParams(videoUrls.map((url) => ["video_urls", url]));
  query.append("episode_id", serverIdOf(episodeId));
  const path = `/api/v1/oss/concat-videos?${query}`;
  const options = { once, timeoutMs: TIMEOUT_MS };
  const reply = new RecordReader(await requestReply("POST", path, options));
  const url = reply.inner("data").filledText("output_url");
  if (reply.value("code") !== 200 || !url)
    throw new ApiError(errorText(reply.source) || "视频拼接失败", undefined, reply.source);
  return url;
}

/** Pictures travel as Base64. */
function asTexts(pictures: readonly PlainFile[] = []): Promise<string[]> {
  return Promise.all(
    pictures.map(async (picture) => {
      const bytes = new Uint8Array(await picture.arrayBuffer());
      let text = "";
      for (let at = 0; at < bytes.length; at += MOST_ARGUMENTS)
        text += String.fromCharCode(...bytes.subarray(at, at + MOST_ARGUMENTS));
      return btoa(text);
    }),
  );
}

async function generate(path: string, once: string, body: object): Promise<Generated> {
  const reply = await requestReply("POST", path, { body, once, timeoutMs: TIMEOUT_MS });
  const whole = new RecordReader(reply);
  const generated = {
    urls: readUrls(isRecord(whole.value("data")) ? whole.inner("data") : whole),
    taskId: taskNumberIn(reply),
  };
  if (generated.urls.length > 0 || generated.taskId) return generated;
  throw new ApiError(errorText(reply) || "未获取到生成结果，请稍后重试", undefined, reply);
}

function readUrls(record: RecordReader): readonly string[] {
  const shots = record.list("generated_images", (image) => image);
  const kept = shots
    .filter((image) => image.flag("success"))
    .map((image) => image.text("image_url"));
  const images = [...kept.filter(Boolean), ...readImages(record)];
  if (images.length > 0) return images;

  const url = record.filledText("video_url", "result_url", "url");
  const base64 = record.filledText("b64_json");
  if (url) return [url];
  return base64 ? [`data:image/jpeg;base64,${base64}`] : [];
}
