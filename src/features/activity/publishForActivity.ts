import { pages } from "../../kernel/PageStack";
import type { RecordReader } from "../../kernel/RecordReader";
import { pickMediaForPublish } from "../../posts/pickMedia";
import { withTargetId } from "./activityLinks";

interface Campaign {
  readonly targetId: string;
  readonly isOpen: () => boolean;
}

interface PickedAsset {
  readonly assetType: "image" | "video";
  readonly assetUrl?: string;
  readonly thumbnailUrl?: string;
}

const MOST_IMAGES = 9;

/** Lets the person choose a video that they have generated, then opens the editor. */
export async function publishFromAssets(
  parameters: RecordReader,
  { targetId }: Campaign,
): Promise<void> {
  const picked = await pages.open<PickedAsset[]>("/my/assets", {
    isPickerMode: true,
    maxSelection: parameters.optionalInteger("maxSelection", "max_selection") ?? 1,
    pickerAssetFilter: "video",
  });
  const video = picked?.[0];
  if (video?.assetType !== "video") return;
  openEditor({
    fromAssets: true,
    originalContent: {
      ...withTargetId(parameters.source, targetId),
      videos: [video.assetUrl],
      images: [],
      cover_url: video.thumbnailUrl ?? "",
      is_template: true,
    },
  });
}

export async function publishFromAlbum(
  parameters: RecordReader,
  { targetId, isOpen }: Campaign,
): Promise<void> {
  const most = parameters.optionalInteger("maxItems", "max_items") ?? MOST_IMAGES;
  const picked = await pickMediaForPublish(most);
  if (!picked || !isOpen()) return;
  openEditor({
    fromAssets: false,
    originalContent: { ...withTargetId(parameters.source, targetId), ...picked, cover_url: "" },
  });
}

function openEditor(content: { fromAssets: boolean; originalContent: object }): void {
  void pages.open("/create_post", {
    isSimilarPost: false,
    lockPublishScopeToCircle: false,
    ...content,
  });
}
