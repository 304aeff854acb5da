/*
 * Turns an address into a cache key: the query loses the keys that the caller rejects and gets a
 * fixed order, and the fragment is left out.
 */
import { isSigningKey } from "./signatureKeys";

/** The cache key of a picture. It stays the same when the address is signed anew. */
export function stableCacheKey(url: string): string {
  return stableKey(url, isSigningKey);
}

export function stableKey(url: string, isDropped: (key: string) => boolean): string {
  const text = url.trim();
  // A relative path doesn't parse, so it keeps even its signature.
  if (!URL.canParse(text)) return text;

  const { protocol, host, pathname, searchParams } = new URL(text);
  const query = [...searchParams]
    .filter(([key]) => !isDropped(key))
    .toSorted(([key, value], [otherKey, otherValue]) =>
      key === otherKey ? compare(value, otherValue) : compare(key, otherKey),
    )
    .map(([key, value]) => `${encode(key)}=${encode(value)}`)
    .join("&");
  const base = `${protocol}//${host}${pathname}`;
  return query ? `${base}?${query}` : base;
}

/**
 * Compares code units, so the order doesn't depend on the device's language.
 */
const compare = (a: string, b: string) => (a < b ? -1 : Number(a > b));

const encode = (text: string) => encodeURIComponent(text).replaceAll("%20", "+");
