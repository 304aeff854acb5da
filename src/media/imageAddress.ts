import type { ImageCache } from "./imageCaches";
import type { ShownSize } from "./ShownSize";
import { storedMedia } from "./storedMedia";

/** The app's own pictures. Small ones come as text within the code. */
const OWN = import.meta.env.DEV ? /^(\/src\/|data:image\/)/ : /^(\/assets\/|data:image\/)/;

/**
 * What an `<img>` may load for a text from anywhere; none for anything but a picture on the web or in the app.
 * Of a large picture it is a copy that is sharp at the size shown, where the storage can make one.
 */
export function imageAddress(
  text: string,
  shown: ShownSize,
  cache?: ImageCache,
): string | undefined {
  const url = text.trim();
  if (isNetworkImageUrl(url))
    return (shown === "whole" ? url : storedMedia.thumbnailUrl(url, shown)) + (cache?.mark ?? "");
  return url.startsWith("blob:") || OWN.test(url) ? url : undefined;
}

export function isNetworkImageUrl(url: string): boolean {
  return /^https?:\/\//i.test(url.trim()) && URL.canParse(url);
}
