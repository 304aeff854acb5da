import { stableVideoUrlKey } from "../videoUrl";

const NAME = "compatVideos";
/** A copy can take tens of megabytes. */
const MAX_COPIES = 12;

/** The latest converted copies of videos. */
export const compatCopies = {
  async find(url: string): Promise<Blob | undefined> {
    const cache = await open();
    return (await cache?.match(stableVideoUrlKey(url)))?.blob();
  },

  /** Stores nothing if the stream breaks off. */
  async keep(url: string, type: string, parts: ReadableStream): Promise<void> {
    const cache = await open();
    const headers = { "content-type": type };
    await cache?.put(stableVideoUrlKey(url), new Response(parts, { headers }));
    const kept = (await cache?.keys()) ?? [];
    // Deletes the oldest copies, which `keys` lists first.
    await Promise.all(kept.slice(0, -MAX_COPIES).map(async (request) => cache?.delete(request)));
  },

  async clear(): Promise<void> {
    await globalThis.caches?.delete(NAME);
  },

  /** The total size in bytes. */
  async size(): Promise<number> {
    const copies = (await (await open())?.matchAll()) ?? [];
    const sizes = await Promise.all(copies.map(async (copy) => (await copy.blob()).size));
    return sizes.reduce((sum, size) => sum + size, 0);
  },
};

/** Returns undefined if the browser has no `caches`: it offers them only over HTTPS or on localhost. */
async function open(): Promise<Cache | undefined> {
  return globalThis.caches?.open(NAME);
}
