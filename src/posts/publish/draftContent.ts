/*
 * Turns an unsent post into the content of a draft and back. Writing copies the items as they are,
 * splits the scope into two flags and stores the prompt summary as JSON text; reading reverses
 * this and puts up with missing values. Both directions share the keys under `original_content`,
 * so a key renamed on one side alone loses its value.
 */
import { isRecord, readList, RecordReader } from "../../kernel/RecordReader";
import type { DraftContent } from "../../saved/DraftService";
import { PUBLISH_SCOPE, type PublishScope } from "../createPost";
import type { PublishItem, PublishRequest } from "./PublishRequest";

/** A post as far as it is written; all but the key of its request. */
export type UnsentPost = Omit<PublishRequest, "once">;

/** For `DraftService.saveDraft`, which also keeps the files. */
export function draftContentOf(post: UnsentPost): DraftContent {
  const { items, scope, city, tagIds, targetId, aiPromptSummary } = post;
  const [first] = items;
  return {
    title: post.title,
    content: post.description,
    media_items: items.map((item) => ({ ...item })),
    adcode: city?.adcode,
    city_name: city?.name,
    publish_to_circle: scope !== PUBLISH_SCOPE.home,
    publish_to_home: scope !== PUBLISH_SCOPE.circle,
    is_similar_post: aiPromptSummary !== undefined,
    from_assets: post.fromAssets,
    original_content: { tag_id_list: tagIds, targetid: targetId },
    ai_prompt_summary: aiPromptSummary && JSON.stringify(aiPromptSummary),
    cover_url: first && (first.cover ?? (first.kind === "image" ? first.path || first.url : "")),
    is_ai: post.isAi,
  };
}

/**
 * The content doesn't hold the draft's own id, so the caller passes it in.
 */
export function readDraftContent(content: DraftContent, draftId?: string): UnsentPost {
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
    targetId: original.filledText("targetid"),
    aiPromptSummary: summaryIn(draft.text("ai_prompt_summary")),
    fromAssets: draft.flag("from_assets"),
    draftId,
  };
}

/** What a draft doesn't say counts as yes. */
function scopeIn(draft: RecordReader): PublishScope {
  // An explicit `false` is needed to limit the scope: with both flags missing it is `both` (2),
  // and with `publish_to_home: false` it is `circle` (0), whatever the other flag says.
  if (draft.value("publish_to_home") === false) return PUBLISH_SCOPE.circle;
  return draft.value("publish_to_circle") === false ? PUBLISH_SCOPE.home : PUBLISH_SCOPE.both;
}

function readItem({ source }: RecordReader): PublishItem {
  const item = source as Partial<PublishItem>;
  // An item needs a local path or an address, or else nothing leads to its file.
  if (!item.path && !item.url) throw new TypeError("Neither a picture nor a video");
  const kind = item.kind === "video" ? "video" : "image";
  return { ...item, id: item.id ?? crypto.randomUUID(), kind };
}

function summaryIn(text: string): PublishRequest["aiPromptSummary"] {
  if (!text) return undefined;
  try {
    const summary: unknown = JSON.parse(text);
    return isRecord(summary) ? summary : {};
  } catch {
    // Unreadable text gives an empty summary rather than `undefined`, so that `is_similar_post` is
    // still true when the post is saved again.
    return {};
  }
}
