import type { UserAsset } from "../../api/assets";
import { plainPrompt } from "../../generation/recipe";
import { resultPage } from "../../generation/resultPage";

/** Shows one work as the page of results does, with all that can be done with it. */
export function openAsset(asset: UserAsset): Promise<unknown> {
  const { assetType: kind, assetUrl, displayUrl, thumbnailUrl, description } = asset;
  const { prompt = description ?? "", raw = {} } = asset.generationParams ?? {};
  return resultPage.open({
    kind,
    works: [{ url: assetUrl || displayUrl, thumbnailUrl }],
    prompt: plainPrompt(prompt),
    recipe: raw,
    generationType: kind === "video" ? "text_to_video" : "ai_photo",
    isFromAssets: true,
  });
}
