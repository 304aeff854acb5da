import type { CardFace } from "./CardFace";

const AI_TAG = "AI生成";
/** How the app itself names what it makes; on a card that says nothing. */
const GENERATED_TITLE = `通用${AI_TAG}`;

/** The title as cards show it; empty for those that go without. */
export function titleOf({ title, isLongArticle, isAi, tags }: CardFace): string {
  const isGenerated = isAi === 0 || tags.includes(AI_TAG);
  if (isLongArticle || (isGenerated && title.startsWith(GENERATED_TITLE))) return "";
  return title.trim();
}
