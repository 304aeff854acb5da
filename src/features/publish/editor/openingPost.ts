/*
 * Builds the post with which the editor starts. A draft takes precedence over everything else;
 * without one, the post is put together from the visit's original content, in which keys vary and
 * values may be missing. For a similar post it also fills in ready-made texts and a summary of the
 * generation parameters, from which private values are removed at any depth.
 */
import { isRecord, RecordReader } from "../../../kernel/RecordReader";
import { PUBLISH_SCOPE } from "../../../posts/publish/createPost";
import type { EditorVisit } from "../../../posts/publish/editorPage";
import { postIn, type UnsentPost } from "../../../posts/publish/draftOf";
import type { PublishItem } from "../../../posts/publish/PublishRequest";
import { TARGET_KEYS } from "../../../posts/publish/targetKeys";
import type { Draft } from "../../../saved/postDrafts";
import { DEFAULT_CITY } from "../components/PlaceAndDeclaration";

/** The names under which campaigns give their tags, including misspelt ones. */
const TAG_KEYS = ["tag_id_list", "tagIdList", "tag_id", "tagId", "tag_d", "tagD"];

const SHARED_TITLE = "AI生成作品分享";
const SHARED_TEXT = "🎨 分享一个精彩的AI生成作品\n✨ 用AI创造美好，快来试试同款创作吧！\n";

export function openingPost(visit: EditorVisit, draft: Draft | undefined): UnsentPost {
  // The draft holds the whole post, so neither the content nor the flags of the visit are read.
  if (draft) return postIn(draft);

  const { isSimilarPost = false, fromAssets = false } = visit;
  const original = new RecordReader(visit.originalContent);
  return {
    title: isSimilarPost ? SHARED_TITLE : "",
    description: isSimilarPost ? SHARED_TEXT : "",
    items: itemsIn(original),
    scope: PUBLISH_SCOPE.home,
    isAi: original.filledText("generationType") ? 0 : 1,
    city: DEFAULT_CITY,
    tagIds: tagIdsIn(original),
    targetId: original.optionalText(...TARGET_KEYS)?.trim() || undefined,
    aiPromptSummary: isSimilarPost ? recipeIn(original) : undefined,
    fromAssets,
  };
}

/**
 * Pictures come first, in their given order, followed by at most one video, the first that isn't
 * empty. The cover belongs to the video alone, while the mark for generated work goes on every
 * item.
 */
function itemsIn(original: RecordReader): PublishItem[] {
  const cover = original.filledText("cover_url");
  const isGenerated = original.filledText("generationType") ? true : undefined;
  const [video] = original.texts("videos").filter(Boolean);
  const items = [
    ...original
      .texts("images")
      .filter(Boolean)
      .map((place) => itemAt("image", place)),
    ...(video ? [{ ...itemAt("video", video), cover }] : []),
  ];
  return items.map((item) => ({ ...item, isGenerated }));
}

function itemAt(kind: PublishItem["kind"], place: string): PublishItem {
  const id = crypto.randomUUID();
  // Web addresses become url and anything else becomes path, so "/documents/2.jpg" is taken for a
  // file on the phone.
  return /^https?:\/\//.test(place) ? { id, kind, url: place } : { id, kind, path: place };
}

function tagIdsIn(original: RecordReader): string[] {
  const value = original.value(...TAG_KEYS) ?? "";
  // A list is used as it is, and any other value is turned into text first, so 7 gives ["7"]. If
  // there are no tags, splitting the empty text gives one empty part, which the filter below
  // removes.
  const ids = Array.isArray(value) ? value : String(value).split(",");
  return ids.map((id) => String(id).trim()).filter(Boolean);
}

function recipeIn(original: RecordReader): Record<string, unknown> {
  const parameters = original.inner("generationParams");
  const prompt =
    parameters.filledText("style_description", "prompt") ?? original.filledText("prompt");
  // The prompt that was found replaces the one in the parameters. If none was found, the
  // parameters stay as they are.
  const recipe = { ...parameters.source, ...(prompt && { prompt }) };
  // The replacer runs for nested values too, so it reaches an image's source inside a list of
  // images. Returning undefined removes a property from an object, but leaves null in place of a
  // list entry.
  const text = JSON.stringify(recipe, (key, value: unknown) =>
    isPrivate(key, value) ? undefined : value,
  );
  const shared: unknown = JSON.parse(text);
  return isRecord(shared) ? shared : {};
}

function isPrivate(key: string, value: unknown): boolean {
  if (key === "referenceImage") return true;
  // Matches inline data, blob and file addresses, and absolute paths such as "/documents/me.jpg".
  // A second slash is required, so text that merely starts with one, such as "/imagine", is kept.
  return typeof value === "string" && /^(data:|blob:|file:|\/\w+\/)/.test(value);
}
