import { isSigningKey } from "./signatureKeys";
import { stableKey } from "./stableKey";

export function normalizeVideoUrl(url: string): string | undefined {
  const text = url.replaceAll(/[\r\n\t\u200B-\u200D\uFEFF]/g, "").trim();
  const address = text.startsWith("//") ? `https:${text}` : text;
  return URL.canParse(address) ? new URL(address).href : undefined;
}

/** The cache key of a video. It stays the same when the address is signed anew. */
export function stableVideoUrlKey(url: string): string {
  return stableKey(
    normalizeVideoUrl(url) ?? url,
    (key) => isSigningKey(key) || key.toLowerCase().startsWith("x-oss-"),
  );
}
