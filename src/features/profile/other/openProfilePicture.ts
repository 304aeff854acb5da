import { openFullscreenImage } from "../../../media/FullscreenImageViewer";

/** Shows somebody's picture as large as the screen, to be saved under a name that begins with `kind`. */
export function openProfilePicture(
  kind: "profile_avatar" | "profile_background",
  url: string,
  tile?: HTMLImageElement | null,
): void {
  if (!url) return;
  const fileName = `${kind}_${Date.now()}${endingOf(url)}`;
  void openFullscreenImage({ source: url, fileName, canDownload: true, ...(tile && { tile }) });
}

function endingOf(url: string): string {
  const { pathname } = new URL(url, location.href);
  return /\.[a-z0-9]{1,5}$/i.exec(pathname)?.[0] ?? ".jpg";
}
