import type { DraftContent } from "../../saved/DraftService";
import { PUBLISH_SCOPE } from "../createPost";
import type { PublishItem, PublishRequest } from "./PublishRequest";

/** The request as the draft that the editor reads. */
export function draftOf(request: PublishRequest): DraftContent {
  const { title, description, items, scope, city, aiPromptSummary, fromAssets, isAi } = request;
  const first = items.find(({ kind }) => kind === "video") ?? items[0];
  return {
    title,
    content: description,
    media_items: items.map(draftItemOf),
    adcode: city?.adcode,
    city_name: city?.name,
    publish_to_circle: scope !== PUBLISH_SCOPE.home,
    publish_to_home: scope !== PUBLISH_SCOPE.circle,
    is_similar_post: aiPromptSummary !== undefined,
    from_assets: fromAssets,
    original_content: { tag_id_list: request.tagIds, targetId: request.targetId },
    ai_prompt_summary: aiPromptSummary && JSON.stringify(aiPromptSummary),
    cover_url: first?.cover ?? first?.url ?? first?.path,
    is_ai: isAi,
  };
}

function draftItemOf({ kind, path, url, cover }: PublishItem) {
  const isCoverLocal = cover?.startsWith("/") ?? false;
  return {
    type: kind,
    file_path: url ?? path,
    is_network_url: url !== undefined,
    [isCoverLocal ? "post_cover_local_path" : "post_cover_url"]: cover,
  };
}
