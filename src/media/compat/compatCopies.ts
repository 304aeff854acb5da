import { stableVideoUrlKey } from "../videoUrl";

const NAME = "compatVideos";
/** Of three minutes at most each, so some tens of megabytes. */
const MAX_COPIES = 12;

/** Copies of videos that the browser can't decode, kept so that each is made once. */
export const compatCopies = {
  async find(url: string): Promise<Blob | undefined> {
    const cache = await open();
    return (await cache?.match(stableVideoUrlKey(url)))?.blob();
  },

  /** Keeps a copy once all of it has come. One that breaks off leaves nothing. */
  async keep(url: string, type: string, parts: ReadableStream): Promise<void> {
    const cache = await open();
    const headers = { "content-type": type };
    await cache?.put(stableVideoUrlKey(url), new Response(parts, { headers }));
    const kept = (await cache?.keys()) ?? [];
    // The oldest come first.
    await Promise.all(kept.slice(0, -MAX_COPIES).map(async (request) => cache?.delete(request)));
  },

  async clear(): Promise<void> {
    await globalThis.caches?.delete(NAME);
  },

  /** In bytes. */
  async size(): Promise<number> {
    const copies = (await (await open())?.matchAll()) ?? [];
    const sizes = await Promise.all(copies.map(async (copy) => (await copy.blob()).size));
    return sizes.reduce((sum, size) => sum + size, 0);
  },
};

/** A page that came over a plain address has no caches. */
async function open(): Promise<Cache | undefined> {
  return globalThis.caches?.open(NAME);
}
