/** A cache of pictures that the service worker fills. */
export interface ImageCache {
  readonly name: string;
  readonly maxObjects: number;
  /**
   * Appended to a picture's address to choose this cache, such as "#template-cache". Browsers don't send it to
   * servers.
   */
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

/** The total size in bytes. Replies that the app isn't allowed to read count as 0. */
export async function sizeOfImageCaches(): Promise<number> {
  const sizes = await eachCache(async (cache) => {
    const pictures = await cache.matchAll();
    return sum(await Promise.all(pictures.map(sizeOf)));
  });
  return sum(sizes);
}

/** Does nothing if the browser has no `caches`: it offers them only over HTTPS or on localhost. */
async function eachCache<T>(action: (cache: Cache) => Promise<T>): Promise<T[]> {
  if (!globalThis.caches) return [];
  return Promise.all(CACHES.map(async ({ name }) => action(await caches.open(name))));
}

async function sizeOf(picture: Response): Promise<number> {
  return Number(picture.headers.get("content-length")) || (await picture.blob()).size;
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
