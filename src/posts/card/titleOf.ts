/*
 * Chooses the title to show on a card, or an empty string if the card should have none.
 */
import type { CardFace } from "./CardFace";

const AI_TAG = "AI生成";
const GENERATED_TITLE = `通用${AI_TAG}`;

/**
 * A generated post titled "通用AI生成 3" gives "", while " Cat " gives "Cat".
 */
export function titleOf({ title, isLongArticle, isMadeByAi, tags }: CardFace): string {
  const isGenerated = isMadeByAi || tags.includes(AI_TAG);
  if (isLongArticle || (isGenerated && title.startsWith(GENERATED_TITLE))) return "";
  return title.trim();
}
