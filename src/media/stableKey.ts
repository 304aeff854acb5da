import { isSigningKey } from "./signatureKeys";

/** One cache key for all addresses of a picture that differ only in their signature or the query's order. */
export function stableCacheKey(url: string): string {
  return stableKey(url, isSigningKey);
}

/** Removes the query keys for which `isDropped` returns true, and sorts the others. */
export function stableKey(url: string, isDropped: (key: string) => boolean): string {
  const text = url.trim();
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

const compare = (a: string, b: string) => (a < b ? -1 : Number(a > b));

const encode = (text: string) => encodeURIComponent(text).replaceAll("%20", "+");
