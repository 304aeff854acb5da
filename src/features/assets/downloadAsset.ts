import type { UserAsset } from "../../api/assets";
import { downloadFile } from "../../media/downloadFile";
import { endingOfAddress } from "../../media/endingOfAddress";

/** Saves a work to the phone. Answers whether it is there. */
export async function downloadAsset(asset: UserAsset): Promise<boolean> {
  const { id, assetType, assetUrl, displayUrl } = asset;
  const url = assetUrl || displayUrl;
  const ending = endingOfAddress(url, assetType === "video" ? ".mp4" : ".png");
  const name = `nimbo_${id.replaceAll(/[^\w-]/g, "_")}${ending}`;
  return downloadFile(name, url).catch(() => false);
}
