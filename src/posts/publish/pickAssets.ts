import { Destination } from "../../kernel/Destination";

/** A generated work, as far as publishing it needs to know. */
export interface PickedAsset {
  readonly assetType: "image" | "video";
  readonly assetUrl?: string;
  readonly thumbnailUrl?: string;
}

export interface AssetsVisit {
  /** Whether the page is to close with what the person has chosen. */
  readonly isPickerMode?: boolean;
  readonly maxSelection?: number;
  readonly pickerAssetFilter?: PickedAsset["assetType"] | undefined;
  /** The work to open first, of which a message speaks. */
  readonly highlightId?: string | null | undefined;
}

export const assetsPage = new Destination<AssetsVisit>(() => "/my/assets");

/** Lets the person choose among what they have generated; nothing when they change their mind. */
export async function pickAssets(
  maxSelection: number,
  pickerAssetFilter?: PickedAsset["assetType"],
): Promise<readonly PickedAsset[]> {
  const visit: AssetsVisit = { isPickerMode: true, maxSelection, pickerAssetFilter };
  return (await assetsPage.open<PickedAsset[]>(visit)) ?? [];
}

/** The editor's content for a generated work. */
export function contentOf({ assetType, assetUrl, thumbnailUrl }: PickedAsset) {
  const urls = assetUrl ? [assetUrl] : [];
  return {
    videos: assetType === "video" ? urls : [],
    images: assetType === "image" ? urls : [],
    cover_url: thumbnailUrl ?? "",
    is_template: true,
    generationType: assetType === "video" ? "text_to_video" : "ai_photo",
  };
}
