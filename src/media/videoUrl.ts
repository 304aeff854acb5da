import { isSigningKey } from "./signatureKeys";
import { stableKey } from "./stableKey";

/** The address without line breaks and invisible characters, or undefined if the text is no address. */
export function normalizeVideoUrl(url: string): string | undefined {
  const text = url.replaceAll(/[\r\n\t\u200B-\u200D\uFEFF]/g, "").trim();
  const address = text.startsWith("//") ? `https:${text}` : text;
  return URL.canParse(address) ? new URL(address).href : undefined;
}

/** One cache key for all addresses of a stored video, however they are signed or processed. */
export function stableVideoUrlKey(url: string): string {
  return stableKey(
    normalizeVideoUrl(url) ?? url,
    (key) => isSigningKey(key) || key.toLowerCase().startsWith("x-oss-"),
  );
}
