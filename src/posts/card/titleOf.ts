import type { CardFace } from "./CardFace";

const AI_TAG = "AI生成";
const GENERATED_TITLE = `通用${AI_TAG}`;

export function titleOf({ title, isLongArticle, isAi, tags }: CardFace): string {
  const isGenerated = isAi === 0 || tags.includes(AI_TAG);
  if (isLongArticle || (isGenerated && title.startsWith(GENERATED_TITLE))) return "";
  return title.trim();
}
