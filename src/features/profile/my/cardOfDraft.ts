/*
 * Turns a saved draft into a post, so that drafts fit into the same feed lists as published works.
 */
import { RecordReader } from "../../../kernel/RecordReader";
import { type Post, readPost } from "../../../posts/Post";
import type { Draft } from "../../../saved/postDrafts";

export function cardOfDraft({ id, title, media_items: media }: Draft): Post {
  // One video among the media makes the whole draft a video. A draft without media counts as a set
  // of images.
  const content_type = media.some(({ type }) => type === "video") ? "VIDEO" : "IMAGE_SET";
  return readPost(new RecordReader({ id, title: title.trim() || "无标题", content_type }));
}
