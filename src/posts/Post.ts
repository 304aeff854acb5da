import { type Person, readPerson } from "../api/Person";
import { parseTaskParam } from "../api/taskParams";
import { now } from "../kernel/clock";
import { isRecord, type RecordReader } from "../kernel/RecordReader";
import { readArticle } from "./article";
import { type Comment, readHighlightedComment } from "./comments/Comment";
import { placeholderCover } from "./placeholderCover";

const CONTENT_TYPES = ["IMAGE", "VIDEO", "IMAGE_SET", "IMAGE_TEXT", "SCRIPT", "DRAMA"] as const;

/** `IMAGE_TEXT` is a long article. */
export type PostContentType = (typeof CONTENT_TYPES)[number];

/**
 * The `isReview` of a post that has passed its review. It is 0 before the review, and 2 if the post has
 * failed.
 */
const APPROVED = 1;

/** The `type` of a post that no feed shows. */
const PRIVATE = 3;

/** A post as it was loaded. `likes.isOn(id)` tells whether the signed-in person likes it now. */
export interface Post {
  readonly id: string;
  readonly userId: string;
  readonly title: string;
  /** In a long article, each picture is an address on a line of its own. */
  readonly description: string;
  readonly contentType: PostContentType;
  readonly isLongArticle: boolean;
  readonly coverUrl: string;
  /** A frame of the video, as its poster. */
  readonly homeVideoCoverUrl?: string | undefined;
  /** All pictures, the cover first. Empty for `VIDEO` and `DRAMA`. */
  readonly imageUrls: readonly string[];
  /** The pictures without a cover that was made from one of them, if the server lists them by themselves. */
  readonly itemUrls?: readonly string[];
  /** The video as a playlist. If there is one, it is played instead of the files below. */
  readonly videoHlsUrl?: string | undefined;
  readonly videoHisUrl?: string | undefined;
  readonly newVideoUrl?: string | undefined;
  readonly videoUrl?: string | undefined;
  readonly author: Person;
  /** The province that the post was written from. */
  readonly region: string;
  readonly tags: readonly string[];
  readonly highlightedComment?: Comment | undefined;
  readonly likes: number;
  readonly favorites: number;
  readonly comments: number;
  readonly shareCount: number;
  readonly viewCount: number;
  readonly isLiked: boolean;
  readonly isFavorited: boolean;
  readonly isShared: boolean;
  readonly isMadeByAi: boolean;
  /** The prompt and settings that the work was made with. */
  readonly aiPromptSummary: Readonly<Record<string, unknown>>;
  /** Whether the post's page may offer to make a similar work. */
  readonly isAction: boolean;
  /** The state of the review: see `APPROVED`. */
  readonly isReview?: number | undefined;
  /** Whether its author shows it to nobody else. */
  readonly isPrivate?: boolean;
  readonly publishedAt?: Date | undefined;
}

export function readPost(record: RecordReader): Post {
  const id = record.filledText("post_id", "id");
  if (!id) throw new Error("A post without an id");
  const contentType = contentTypeIn(record);
  const author = authorIn(record);
  return {
    id,
    userId: author.id,
    title: record.text("title"),
    description: record.text("description"),
    contentType,
    isLongArticle: contentType === "IMAGE_TEXT",
    author,
    region: record.text("user_ip_address"),
    tags: tagNamesIn(record),
    highlightedComment: highlightedCommentIn(record),
    isMadeByAi: record.optionalInteger("is_ai", "isAi") === 0,
    aiPromptSummary: parseTaskParam(record.value("ai_prompt_summary")),
    isAction: record.flag("is_action"),
    isReview: record.optionalInteger("is_review"),
    isPrivate: record.optionalInteger("type") === PRIVATE,
    publishedAt: publishedAtIn(record),
    ...readMedia(record, contentType),
    ...readCounts(record),
    ...readMarks(record),
  };
}

function readMedia(record: RecordReader, contentType: PostContentType) {
  const coverUrl = record.filledText("cover_url") ?? "";
  const homeVideoCoverUrl = record.filledText("home_video_url", "homeVideoCoverUrl");
  if (contentType !== "VIDEO" && contentType !== "DRAMA") {
    const itemUrls = mediaIn(record, "VIDEO");
    const others = [...listedIn(record), ...picturesInText(record, contentType)];
    const imageUrls = [...new Set([coverUrl, ...itemUrls, ...others].filter(Boolean))];
    return { coverUrl, homeVideoCoverUrl, imageUrls, itemUrls };
  }

  return {
    coverUrl,
    homeVideoCoverUrl,
    imageUrls: [],
    videoHlsUrl: record.filledText("home_hls_url", "video_hls_url", "videoHlsUrl"),
    videoHisUrl: record.filledText("video_his_url", "videoHisUrl"),
    newVideoUrl: record.filledText("new_video_url", "newVideoUrl"),
    videoUrl: record.textOrTexts("video_url", "videoUrl")[0] ?? mediaIn(record, "IMAGE")[0],
  };
}

/** An item without a type is what its post is made of. */
const mediaIn = (record: RecordReader, otherType: "IMAGE" | "VIDEO"): string[] =>
  record
    .list("media_items", (item) => item)
    .filter((item) => item.text("media_type", "type").toUpperCase() !== otherType)
    .flatMap((item) => item.filledText("media_url") ?? []);

/** Despite its name, `video_url` lists pictures here. A single address in it is that of a video. */
const listedIn = (record: RecordReader): string[] =>
  record
    .textOrTexts("video_url")
    .filter((url) => url !== record.value("video_url"))
    .map((url) => url.trim());

const picturesInText = (record: RecordReader, contentType: PostContentType) =>
  contentType === "IMAGE_TEXT" ? readArticle(record.text("description")).imageUrls : [];

function readCounts(record: RecordReader) {
  return {
    likes: record.integer("like_count"),
    favorites: record.integer("favorite_count"),
    comments: record.integer("comment_count"),
    shareCount: record.integer("share_count"),
    viewCount: record.integer("view_count"),
  };
}

function readMarks(record: RecordReader) {
  const active = record
    .list("interactions", (deed) => deed)
    .filter((deed) => deed.flag("is_active"))
    .map((deed) => deed.text("action_type").toUpperCase());
  return {
    isLiked: record.optionalFlag("is_liked", "like_status") ?? active.includes("LIKE"),
    isFavorited:
      record.optionalFlag("is_favorited", "favorite_status") ?? active.includes("FAVORITE"),
    isShared: record.optionalFlag("is_shared") ?? active.includes("SHARE"),
  };
}

function contentTypeIn(record: RecordReader): PostContentType {
  const name = record.text("content_type").toUpperCase();
  return CONTENT_TYPES.find((type) => type === name) ?? "IMAGE";
}

/** Turns the post's age into a date, since the age would become wrong while the phone keeps the post. */
function publishedAtIn(record: RecordReader): Date | undefined {
  const age = record.optionalInteger("second_diff");
  if (age === undefined) return record.date("published_at", "created_at");
  return new Date(now() - age * 1000);
}

function tagNamesIn(record: RecordReader): string[] {
  const tags = record.value("tags");
  if (!Array.isArray(tags)) return [];
  return tags
    .map((tag) => (isRecord(tag) ? (tag.name ?? tag.tag_name) : tag))
    .filter((name) => typeof name === "string" && name !== "");
}

function authorIn(record: RecordReader): Person {
  const author = readPerson(record.inner("user_info", "userInfo", "user", "author_info"));
  return { ...author, id: record.filledText("user_id") ?? author.id };
}

function highlightedCommentIn(record: RecordReader): Comment | undefined {
  const comment = readHighlightedComment(record.inner("comment_info"));
  return comment.content || comment.author.name ? comment : undefined;
}

/** Until a post has passed its review, only its author sees it, and its page has no likes or comments. */
export const isPublished = ({ isReview = APPROVED }: Pick<Post, "isReview">) =>
  isReview === APPROVED;

export const isVideo = ({ contentType }: Pick<Post, "contentType">) => contentType === "VIDEO";

export function coverOf(post: Pick<Post, "id" | "coverUrl" | "homeVideoCoverUrl" | "imageUrls">) {
  const { id, coverUrl, homeVideoCoverUrl, imageUrls } = post;
  return coverUrl || homeVideoCoverUrl || imageUrls[0] || placeholderCover(id);
}

export const picturesOf = ({ itemUrls = [], imageUrls }: Post): readonly string[] =>
  itemUrls.length > 0 ? itemUrls : imageUrls;

export const posterOf = (post: Parameters<typeof coverOf>[0]) =>
  post.homeVideoCoverUrl || coverOf(post);

export function playbackUrl(
  post: Pick<Post, "videoHlsUrl" | "videoHisUrl" | "newVideoUrl" | "videoUrl">,
): string {
  const { videoHlsUrl, videoHisUrl, newVideoUrl, videoUrl } = post;
  return videoHlsUrl ?? videoHisUrl ?? newVideoUrl ?? videoUrl ?? "";
}
