import type { UserAsset } from "../../api/assets";
import { fetchFile } from "../../media/downloadFile";
import { endingOfAddress } from "../../media/endingOfAddress";

/** A work as a file, for the phone. Nothing where it can't be had. */
export async function fetchAsset(asset: UserAsset): Promise<File | undefined> {
  const { id, assetType, assetUrl, displayUrl } = asset;
  const url = assetUrl || displayUrl;
  const ending = endingOfAddress(url, assetType === "video" ? ".mp4" : ".png");
  const name = `nimbo_${id.replaceAll(/[^\w-]/g, "_")}${ending}`;
  const content = await fetchFile(url).catch(() => undefined);
  return content && new File([content], name, { type: content.type });
}
