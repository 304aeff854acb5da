/*
 * Fetches one page of post templates and turns the server's records into `PostTemplate` objects.
 * The list call flattens the reply, reads each record through `readPostTemplate` and then builds
 * the page from the server's total or, without a usable one, from the page size alone.
 */
import { type Page, pageOfSize, pageOfTotal } from "../kernel/PagedList";
import { isRecord, readList, type RecordReader } from "../kernel/RecordReader";
import { itemsIn } from "./itemsIn";
import { request } from "./request";
import { parseTaskParam } from "./taskParams";

export type TemplateContentType = "IMAGE_SET" | "VIDEO";

/** A post after which others can make the same. */
export interface PostTemplate {
  readonly postId: string;
  /** In capitals; a `TemplateContentType`, unless the server knows more kinds than the app. */
  readonly contentType: string;
  readonly title: string;
  readonly description: string;
  readonly coverUrl: string;
  /** The post's pictures or videos. */
  readonly mediaUrls: readonly string[];
  readonly author: string;
  readonly avatar: string;
  /** What it was made with. */
  readonly aiPromptSummary: Readonly<Record<string, unknown>>;
  readonly likes: number;
  readonly favorites: number;
  readonly comments: number;
  readonly views: number;
  readonly isLiked: boolean;
  readonly isFavorited: boolean;
  readonly isAi: boolean;
  readonly tags: readonly string[];
  readonly publishedAt?: Date;
}

const PAGE_SIZE = 10;
const ALL_TYPES: readonly TemplateContentType[] = ["IMAGE_SET", "VIDEO"];

export async function getPostsTemplateList(
  page: number,
  contentTypes = ALL_TYPES,
): Promise<Page<PostTemplate>> {
  const body = { content_type_list: contentTypes, page, size: PAGE_SIZE };
  const reply = await request("POST", "/api/v1/newPost/template/list", { body });
  // Some replies have the templates in groups.
  const all = itemsIn(reply).flat();
  const items = readList(all, readPostTemplate);
  // A missing `total_count` gives NaN, which is not above 0, so the page is then built from its
  // size.
  const total = isRecord(reply) ? Number(reply.total_count) : 0;
  // `all` is asked, not `items`, so that what counts is whether the server sent anything. A page
  // without records goes by its size even if the server names a total, say 40.
  return total > 0 && all.length > 0
    ? pageOfTotal(items, { page, size: PAGE_SIZE, total })
    : pageOfSize(items, PAGE_SIZE);
}

export function readPostTemplate(record: RecordReader): PostTemplate {
  // The author's name and picture come from here if filled, otherwise from the fields of the post
  // itself.
  const person = record.inner("user_info");
  return {
    postId: record.text("post_id"),
    contentType: record.text("content_type").toUpperCase(),
    title: record.text("title"),
    description: record.text("description"),
    coverUrl: record.text("cover_url"),
    mediaUrls: readUrls(record.value("video_url")),
    author: person.filledText("user_name") ?? record.text("author"),
    avatar: person.filledText("user_head_url") ?? record.text("avatar"),
    aiPromptSummary: parseTaskParam(record.value("ai_prompt_summary")),
    likes: record.integer("like_count"),
    favorites: record.integer("favorite_count"),
    comments: record.integer("comment_count"),
    views: record.integer("view_count"),
    isLiked: record.flag("is_liked"),
    isFavorited: record.flag("is_favorited"),
    isAi: record.flag("is_ai", "isAi"),
    tags: record.texts("tags"),
    publishedAt: record.date("published_at"),
  };
}

/** One address, a list of them, or that list as JSON text. */
function readUrls(value: unknown): readonly string[] {
  // Entries that aren't text are left out, so a mixed list doesn't spoil the rest.
  if (Array.isArray(value)) return value.filter((url) => typeof url === "string");
  if (typeof value !== "string" || value === "") return [];
  try {
    const urls: unknown = JSON.parse(value);
    // The text `["a","b"]` gives two addresses: the second call gets an array and ends at the
    // first line. Text that is valid JSON but no list falls through and is given back as a single
    // address.
    if (Array.isArray(urls)) return readUrls(urls);
  } catch {
    // An address is no JSON.
  }
  return [value];
}
