import { defaultCache, templateCache } from "./imageCaches";

const CACHES = [defaultCache, templateCache];

/**
 * The pictures that the service worker keeps, so that each is downloaded once and shows without a
 * network. Views need none of this: they show an address, and the worker answers it.
 */
export const ImageCacheManager = {
  defaultCacheManager: defaultCache,
  templateCacheManager: templateCache,

  isNetworkImageUrl(url: string): boolean {
    return /^https?:\/\//i.test(url.trim()) && URL.canParse(url);
  },

  /** Loads pictures one after the other, ahead of the views that will show them. */
  async precacheImages(urls: readonly string[]): Promise<void> {
    for (const url of urls.filter(ImageCacheManager.isNetworkImageUrl)) {
      const image = new Image();
      image.src = url.trim();
      await image.decode().catch(() => {});
    }
  },

  async clearCache(): Promise<void> {
    await Promise.allSettled(CACHES.map(({ name }) => globalThis.caches?.delete(name)));
  },

  /** In bytes. Pictures whose servers hide their size don't count. */
  async size(): Promise<number> {
    const sizes = await eachCache(async (cache) => {
      const pictures = await cache.matchAll();
      return sum(await Promise.all(pictures.map(sizeOf)));
    });
    return sum(sizes);
  },
};

/** A page that came over a plain address has no caches. */
async function eachCache<T>(action: (cache: Cache) => Promise<T>): Promise<T[]> {
  if (!globalThis.caches) return [];
  return Promise.all(CACHES.map(async ({ name }) => action(await caches.open(name))));
}

async function sizeOf(picture: Response): Promise<number> {
  return Number(picture.headers.get("content-length")) || (await picture.blob()).size;
}

const sum = (numbers: readonly number[]) => numbers.reduce((total, number) => total + number, 0);
