/*
 * Opens a profile picture full screen and lets it be downloaded, under a name built from its kind,
 * the time and the address's ending.
 */
import { now } from "../../../kernel/clock";
import { endingOfAddress } from "../../../media/endingOfAddress";
import { openFullscreenImage } from "../../../media/FullscreenImageViewer";

export function openProfilePicture(
  kind: "profile_avatar" | "profile_background",
  url: string,
  tile?: HTMLImageElement | null,
): void {
  if (!url) return;
  const fileName = `${kind}_${now()}${endingOfAddress(url, ".jpg")}`;
  void openFullscreenImage({ source: url, fileName, canDownload: true, tile });
}
