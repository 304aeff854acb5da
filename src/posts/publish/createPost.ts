import { ApiError } from "../../api/ApiError";
import { requestReply } from "../../api/request";
import type { Decision } from "../../kernel/Decision";
import { isRecord, RecordReader } from "../../kernel/RecordReader";
import { launchIpRegion } from "../../services/launchIpRegion";
import { newPosts } from "../newPosts";

export const PUBLISH_SCOPE = { circle: 0, home: 1, both: 2 } as const;
export type PublishScope = (typeof PUBLISH_SCOPE)[keyof typeof PUBLISH_SCOPE];

export interface NewPost {
  readonly title: string;
  readonly description: string;
  readonly contentType: "VIDEO" | "IMAGE_SET" | "IMAGE_TEXT";
  /** The address of the video, or those of all pictures in their order. */
  readonly mediaUrls: readonly string[];
  /** If `coverUrl` is missing, a post with pictures uses the first one. */
  readonly coverUrl?: string | undefined;
  readonly scope: PublishScope;
  /** 0 if the post is marked as made by AI, otherwise 1. */
  readonly isAi: 0 | 1;
  readonly tagIds?: readonly (string | number)[];
  /** The city that the post belongs to. */
  readonly adcode?: string | undefined;
  /** The prompt and settings that the work was made with, so that others can make a similar one. */
  readonly aiPromptSummary?: Readonly<Record<string, unknown>>;
}

export interface Sending {
  /** A key for this post alone, so that a repeated request doesn't publish it twice. */
  once: Decision;
  signal?: AbortSignal;
}

export async function createPost(post: NewPost, { once, signal }: Sending): Promise<string> {
  const call = { body: bodyOf(post), once, signal };
  const reply = new RecordReader(await requestReply("POST", "/api/v1/newPost/create", call));
  const failure = reply.filledText("error_message");
  const id = reply.inner("data").filledText("post_id");
  if (failure || !id) throw new ApiError(failure ?? "创建帖子失败");
  if (post.scope !== PUBLISH_SCOPE.home) newPosts.send(id);
  return id;
}

export const TAKEN_BACK = "taken_back";

/** Whether publishing a post has failed because it was withdrawn or deleted. */
export const wasWithdrawn = (failure: unknown): boolean =>
  failure instanceof ApiError && isRecord(failure.reply) && failure.reply.error === TAKEN_BACK;

function bodyOf({ mediaUrls, contentType, ...post }: NewPost) {
  const isVideo = contentType === "VIDEO";
  const isArticle = contentType === "IMAGE_TEXT";
  const coverUrl = post.coverUrl || (isVideo ? "" : mediaUrls[0]);
  return {
    title: post.title,
    description: post.description,
    content_type: contentType,
    cover_url: coverUrl,
    video_url: isVideo ? mediaUrls[0] : mediaUrls.filter((url) => isArticle || url !== coverUrl),
    is_template: false,
    ai_prompt_summary: post.aiPromptSummary ?? {},
    tag_id_list: post.tagIds ?? [],
    adcode: post.adcode ?? "",
    type: post.scope,
    is_ai: post.isAi,
    user_ip_address: launchIpRegion.province,
  };
}
