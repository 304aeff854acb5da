/*
 * Lets a campaign's page start a post: the user picks media, and the editor opens with the page's
 * parameters and the campaign's id as the original content. Without a suitable pick, nothing
 * opens.
 */
import type { RecordReader } from "../../kernel/RecordReader";
import { editorPage } from "../../posts/publish/editorPage";
import { originalContentOf, pickAssets } from "../../posts/publish/pickAssets";
import { pickMediaForPublish } from "../../posts/publish/pickMedia";
import { MOST_PICTURES } from "../../posts/publish/PublishRequest";
import { withTargetId } from "./activityLinks";

interface Campaign {
  readonly targetId: string;
  readonly isOpen: () => boolean;
}

export async function publishFromAssets(
  parameters: RecordReader,
  { targetId }: Campaign,
): Promise<void> {
  const most = parameters.optionalInteger("maxSelection", "max_selection") ?? 1;
  const [video] = await pickAssets(most, "video");
  if (video?.assetType !== "video") return;
  // The video's own fields are spread last, so they win over fields of the same name from the
  // page.
  void editorPage.open({
    fromAssets: true,
    originalContent: { ...withTargetId(parameters.source, targetId), ...originalContentOf(video) },
  });
}

export async function publishFromAlbum(
  parameters: RecordReader,
  { targetId, isOpen }: Campaign,
): Promise<void> {
  const most = parameters.optionalInteger("maxItems", "max_items") ?? MOST_PICTURES;
  const picked = await pickMediaForPublish(most);
  // Picking takes a while, and the web view may have been closed meanwhile; the editor then stays
  // shut.
  if (!picked || !isOpen()) return;
  void editorPage.open({
    picked,
    originalContent: withTargetId(parameters.source, targetId),
  });
}
