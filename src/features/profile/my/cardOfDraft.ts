import { RecordReader } from "../../../kernel/RecordReader";
import { type Post, readPost } from "../../../posts/Post";
import type { Draft } from "../../../saved/DraftService";

/** A draft as the grid takes it. What its card shows beyond that, it reads from the draft itself. */
export function cardOfDraft({ id, title, original_content: original }: Draft): Post {
  const isArticle = original?.editor_type === "long_article";
  return {
    ...readPost(new RecordReader({ id, title: title.trim() || "无标题" })),
    isLongArticle: isArticle,
  };
}
