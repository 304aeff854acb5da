import type { ShownSize } from "./ShownSize";
import { storedMedia } from "./storedMedia";

/** The build turns small pictures into "data:" addresses. */
const OWN = import.meta.env.DEV ? /^(\/src\/|data:image\/)/ : /^(\/assets\/|data:image\/)/;

/** The address may be that of a smaller copy. */
export function imageAddress(text: string, shown: ShownSize): string | undefined {
  const url = text.trim();
  if (isNetworkImageUrl(url)) return shown === "whole" ? url : storedMedia.thumbnailUrl(url, shown);
  return url.startsWith("blob:") || OWN.test(url) ? url : undefined;
}

export function isNetworkImageUrl(url: string): boolean {
  return /^https?:\/\//i.test(url.trim()) && URL.canParse(url);
}
