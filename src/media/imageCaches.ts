/** A store of pictures, kept by the service worker under their stable keys. */
export interface ImageCache {
  readonly name: string;
  readonly maxObjects: number;
  /** Names the cache at the end of a picture's address, in the part that no server receives. */
  readonly mark: string;
}

export const defaultCache: ImageCache = { name: "appImageCacheKey", maxObjects: 1000, mark: "" };

export const templateCache: ImageCache = {
  name: "templateCacheKey",
  maxObjects: 200,
  mark: "#template-cache",
};

export function cacheFor(address: string): ImageCache {
  return address.endsWith(templateCache.mark) ? templateCache : defaultCache;
}
