/**
 * A store of pictures, kept by the service worker under their stable keys, so that each is downloaded
 * once and shows without a network. Views show an address, and the worker answers it.
 */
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

const CACHES = [defaultCache, templateCache];

export async function clearImageCaches(): Promise<void> {
  await Promise.allSettled(CACHES.map(({ name }) => globalThis.caches?.delete(name)));
}

/** In bytes. Pictures whose servers hide their size don't count. */
export async function sizeOfImageCaches(): Promise<number> {
  const sizes = await eachCache(async (cache) => {
    const pictures = await cache.matchAll();
    return sum(await Promise.all(pictures.map(sizeOf)));
  });
  return sum(sizes);
}

/** A page that came over a plain address has no caches. */
async function eachCache<T>(action: (cache: Cache) => Promise<T>): Promise<T[]> {
  if (!globalThis.caches) return [];
  return Promise.all(CACHES.map(async ({ name }) => action(await caches.open(name))));
}

async function sizeOf(picture: Response): Promise<number> {
  return Number(picture.headers.get("content-length")) || (await picture.blob()).size;
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
