/** The service worker keeps pictures here. */
export const IMAGE_CACHE = "appImageCacheKey";

export async function clearImageCache(): Promise<void> {
  await globalThis.caches?.delete(IMAGE_CACHE);
}

/**
 * The total size in bytes. Replies that the app isn't allowed to read count as 0, and so does everything if
 * the browser has no `caches`: it offers them only over HTTPS or on localhost.
 */
export async function sizeOfImageCache(): Promise<number> {
  const cache = await globalThis.caches?.open(IMAGE_CACHE);
  const pictures = (await cache?.matchAll()) ?? [];
  const sizes = await Promise.all(pictures.map(sizeOf));
  return sizes.reduce((total, size) => total + size, 0);
}

async function sizeOf(picture: Response): Promise<number> {
  return Number(picture.headers.get("content-length")) || (await picture.blob()).size;
}
