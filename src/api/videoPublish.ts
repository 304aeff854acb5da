/*
 * Publishes an episode's video, asks whether a video already has a post, and gets a cover made for
 * one. The three calls are independent and keep no state; only publishing takes a `Decision`,
 * which goes along as `once`.
 */
import type { Decision } from "../kernel/Decision";
import { RecordReader } from "../kernel/RecordReader";
import { ApiError, isUnknownCall } from "./ApiError";
import { request, requestRecord } from "./request";
import { serverIdOf } from "./scripts/ScriptLinks";

export interface EpisodeVideo {
  readonly episodeId: string;
  readonly title: string;
  readonly description: string;
  readonly tags: readonly string[];
  readonly category: string;
  readonly isPublic: boolean;
  readonly videoUrl: string;
  readonly coverUrl: string;
}

/** Gives the id of the post, if the server tells it. */
export async function publishVideoToPlatform(
  video: EpisodeVideo,
  once: Decision,
): Promise<string | undefined> {
  const body = {
    episode_id: serverIdOf(video.episodeId),
    title: video.title,
    description: video.description,
    tags: video.tags,
    category: video.category,
    is_public: video.isPublic,
    video_url: video.videoUrl,
    cover_url: video.coverUrl || undefined,
    // 0 means made by AI.
    is_ai: 0,
  };
  // Some servers answer just "true".
  return new RecordReader(
    await request("POST", "/api/v1/video/publish", { body, once }),
  ).filledText("id");
}

/** Whether the person has a post of this video; undefined if the server can't tell. */
export async function isVideoPublished(videoUrl: string): Promise<boolean | undefined> {
  const options = { body: { video_url: videoUrl } };
  try {
    // The `await` has to stay within the `try`, or a failed request would pass by the `catch`
    // below.
    return (await requestRecord("POST", "/api/v1/video/published", options)).flag("is_published");
  } catch (failure) {
    // Only a call that the server doesn't know gives undefined. Other failures are thrown, so
    // callers never mistake them for "not published".
    if (isUnknownCall(failure)) return undefined;
    throw failure;
  }
}

export async function generateVideoCover(videoUrl: string): Promise<string> {
  const options = { body: { video_url: videoUrl } };
  const reply = await requestRecord("POST", "/api/v1/video/generate-cover", options);
  // `cover_url` goes before `url`; if neither is filled, the call fails rather than giving an
  // empty address.
  const coverUrl = reply.filledText("cover_url", "url");
  if (!coverUrl) throw new ApiError("未获取到封面");
  return coverUrl;
}
