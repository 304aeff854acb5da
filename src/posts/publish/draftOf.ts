/*
 * Translates between an unsent post and the content of a draft, with a separate format for the
 * items. `draftOf` writes and `postIn` reads, both with a helper for a single item, and the two
 * sides must agree on the keys. The scope is split into two flags, and the prompt summary travels
 * as JSON text.
 */
import { isRecord, readList, RecordReader } from "../../kernel/RecordReader";
import type { DraftContent } from "../../saved/postDrafts";
import { PUBLISH_SCOPE, type PublishScope } from "./createPost";
import { mainItemOf, type PublishItem, type PublishRequest } from "./PublishRequest";

export type UnsentPost = Omit<PublishRequest, "once">;

export function draftOf(post: UnsentPost): DraftContent {
  const { items, scope, city, aiPromptSummary } = post;
  const first = mainItemOf(items);
  // The cover of the whole draft is that of the main item, or else the item's local path, or else
  // its address.
  return {
    title: post.title,
    content: post.description,
    media_items: items.map(draftItemOf),
    adcode: city?.adcode,
    city_name: city?.name,
    publish_to_circle: scope !== PUBLISH_SCOPE.home,
    publish_to_home: scope !== PUBLISH_SCOPE.circle,
    is_similar_post: aiPromptSummary !== undefined,
    from_assets: post.fromAssets,
    original_content: { tag_id_list: post.tagIds, targetId: post.targetId },
    ai_prompt_summary: aiPromptSummary && JSON.stringify(aiPromptSummary),
    cover_url: first?.cover ?? first?.path ?? first?.url,
    is_ai: post.isAi,
  };
}

export function postIn(content: DraftContent): UnsentPost {
  const draft = new RecordReader(content);
  const original = draft.inner("original_content");
  const adcode = draft.filledText("adcode");
  return {
    title: draft.text("title"),
    description: draft.text("content"),
    items: readList(draft.value("media_items"), readItem),
    scope: scopeIn(draft),
    isAi: draft.optionalInteger("is_ai") === 0 ? 0 : 1,
    city: adcode ? { adcode, name: draft.text("city_name") } : undefined,
    tagIds: original.texts("tag_id_list"),
    targetId: original.filledText("targetId"),
    aiPromptSummary: summaryIn(draft.text("ai_prompt_summary")),
    fromAssets: draft.flag("from_assets"),
  };
}

/**
 * After an upload, `file_path` holds the address and `is_network_url` is true. Before it,
 * `file_path` repeats the local path and the flag is false, which keeps `readItem` from taking the
 * path for an address.
 */
function draftItemOf(item: PublishItem) {
  const { path, url, cover } = item;
  // A cover that starts with "/" counts as a local file and anything else as an address. The two
  // go under different keys, and `readItem` looks at both.
  const isOwnCover = cover?.startsWith("/") ?? false;
  return {
    id: item.id,
    type: item.kind,
    file_path: url ?? path,
    is_network_url: url !== undefined,
    // Keeps the path even after the upload, since the local file can be shown without a network.
    local_file_path: path,
    is_generated: item.isGenerated,
    [isOwnCover ? "post_cover_local_path" : "post_cover_url"]: cover,
    post_cover_cut: item.coverCut,
    upload_failed: item.hasFailed,
  };
}

function readItem(item: RecordReader): PublishItem {
  const path = item.filledText("local_file_path");
  const url = item.flag("is_network_url") ? item.filledText("file_path") : undefined;
  // Also fails if `file_path` is the sole value and `is_network_url` isn't set, since the path is
  // read from `local_file_path`.
  if (!path && !url) throw new TypeError("Neither a picture nor a video");
  // A flag that isn't set becomes `undefined` instead of `false`, as in an item that never had it.
  return {
    id: item.filledText("id") ?? crypto.randomUUID(),
    kind: item.text("type") === "video" ? "video" : "image",
    path,
    url,
    isGenerated: item.flag("is_generated") || undefined,
    cover: item.filledText("post_cover_local_path", "post_cover_url"),
    coverCut: item.value("post_cover_cut") as PublishItem["coverCut"],
    hasFailed: item.flag("upload_failed") || undefined,
  };
}

/** A missing value counts as true. */
function scopeIn(draft: RecordReader): PublishScope {
  // Comes first, so a draft with both flags false goes to the circle.
  if (draft.value("publish_to_home") === false) return PUBLISH_SCOPE.circle;
  return draft.value("publish_to_circle") === false ? PUBLISH_SCOPE.home : PUBLISH_SCOPE.both;
}

function summaryIn(text: string): PublishRequest["aiPromptSummary"] {
  if (!text) return undefined;
  try {
    const summary: unknown = JSON.parse(text);
    return isRecord(summary) ? summary : {};
  } catch {
    // Still counts as having a summary, so the post remains a similar one when it is saved again.
    return {};
  }
}
