/*
 * Leads to the assets page, also as a picker, and turns a picked asset into the content that a new
 * post can start from. `pickAssets` waits for the page's result and gives an empty list if there
 * is none.
 */
import { Destination } from "../../kernel/Destination";

export interface PickedAsset {
  readonly assetType: "image" | "video";
  readonly assetUrl?: string;
  readonly thumbnailUrl?: string;
}

export interface AssetsVisit {
  readonly isPickerMode?: boolean;
  readonly maxSelection?: number;
  readonly pickerAssetFilter?: PickedAsset["assetType"] | undefined;
  /** The id of a work that the page opens by itself. */
  readonly highlightId?: string | null | undefined;
}

export const assetsPage = new Destination<AssetsVisit>(() => "/my/assets");

export async function pickAssets(
  maxSelection: number,
  pickerAssetFilter?: PickedAsset["assetType"],
): Promise<readonly PickedAsset[]> {
  const visit: AssetsVisit = { isPickerMode: true, maxSelection, pickerAssetFilter };
  return (await assetsPage.open<PickedAsset[]>(visit)) ?? [];
}

export function originalContentOf({ assetType, assetUrl, thumbnailUrl }: PickedAsset) {
  // Without an address both lists stay empty, but the kind of asset still decides
  // `generationType`.
  const urls = assetUrl ? [assetUrl] : [];
  return {
    videos: assetType === "video" ? urls : [],
    images: assetType === "image" ? urls : [],
    cover_url: thumbnailUrl ?? "",
    is_template: true,
    generationType: assetType === "video" ? "text_to_video" : "ai_photo",
  };
}
