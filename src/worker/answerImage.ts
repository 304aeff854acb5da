import { cacheFor, type ImageCache } from "../media/imageCaches";
import type { SeenPicture } from "../media/SeenPicture";
import { stableCacheKey } from "../media/stableKey";
import { askCaches, patience } from "./askCaches";
import type { FetchEvent } from "./scope";

const MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;
/** Stands on the stored request: replies of other servers can't be written on. */
const KEPT_AT = "x-kept-at";
/** On a slow line a picture takes long, but no cache does. */
const LONGEST_ARRIVAL_MS = 20_000;
/** After so many new pictures the oldest are dropped. */
const TRIM_EVERY = 50;

/** Pictures on their way into the cache, by their keys. */
const arriving = new Map<string, Promise<void>>();
/** Servers that show their pictures but let nobody read them. */
const closedOrigins = new Set<string>();
/** Copies of replies that may or may not be pictures, by their keys: the page will tell. */
const unjudged = new Map<string, Response>();
let newPictures = 0;

/** Each picture is downloaded once, however often its address is signed anew. */
export async function answerImage(event: FetchEvent): Promise<Response> {
  const { request } = event;
  const kind = cacheFor(request.url);
  const key = stableCacheKey(request.url);
  const id = idOf(kind, key);

  const arrival = arriving.get(id);
  if (arrival) await Promise.race([arrival, patience(LONGEST_ARRIVAL_MS)]);
  const known = await askCaches(key, kind.name);
  if (known && maySee(request, known)) return known;

  const response = fetchImage(request);
  event.waitUntil(letOthersWait(id, keepIfPicture(kind, key, response)));
  return response;
}

/** Whoever asks for the same picture meanwhile finds it in the cache. */
function letOthersWait(id: string, work: Promise<void>): Promise<void> {
  const stored = work.finally(() => arriving.delete(id));
  arriving.set(id, stored);
  return stored;
}

/** A page that wants to read a picture gets none that was fetched only to be shown. */
function maySee(request: Request, picture: Response): boolean {
  return request.mode !== "cors" || picture.type !== "opaque";
}

/**
 * Asks for a readable reply first, as it tells whether it is a picture at all. The browser also
 * counts a hidden one as several megabytes.
 */
async function fetchImage(request: Request): Promise<Response> {
  const { origin } = new URL(request.url);
  const isReadable = request.mode === "cors" || origin === location.origin;
  if (isReadable || closedOrigins.has(origin)) return fetch(request);
  try {
    return await fetch(request.url, { mode: "cors", credentials: "omit" });
  } catch {
    const response = await fetch(request);
    closedOrigins.add(origin);
    return response;
  }
}

const idOf = (kind: ImageCache, key: string) => `${kind.name} ${key}`;

/** Never fails: a picture that can't be kept still shows. */
async function keepIfPicture(kind: ImageCache, key: string, response: Promise<Response>) {
  const copy = await response.then(
    (picture) => (picture.ok || picture.type === "opaque" ? picture.clone() : undefined),
    () => undefined,
  );
  if (copy?.headers.get("content-type")?.startsWith("image/")) await keep(kind, key, copy);
  else if (copy) unjudged.set(idOf(kind, key), copy);
}

/** Keeps what a page could show, so that no error is ever kept in a picture's place. */
export async function judgePicture({ address, isPicture }: SeenPicture): Promise<void> {
  const kind = cacheFor(address);
  const key = stableCacheKey(address);
  const id = idOf(kind, key);
  const copy = unjudged.get(id);
  unjudged.delete(id);
  if (copy && isPicture) await letOthersWait(id, keep(kind, key, copy));
}

async function keep(kind: ImageCache, key: string, copy: Response): Promise<void> {
  const request = new Request(key, { headers: { [KEPT_AT]: String(Date.now()) } });
  try {
    const cache = await caches.open(kind.name);
    await cache.put(request, copy).catch(async (error: unknown) => {
      const isFull = error instanceof DOMException && error.name === "QuotaExceededError";
      if (isFull) await trim(cache, kind.maxObjects / 2);
    });
    if (newPictures++ % TRIM_EVERY === 0) await trim(cache, kind.maxObjects);
  } catch {
    // The next to show the picture fetches it again.
  }
}

/** Drops what is too old, and the oldest of what is too much. */
async function trim(cache: Cache, maxObjects: number): Promise<void> {
  const requests = await cache.keys();
  const oldest = Date.now() - MAX_AGE_MS;
  const dropped = requests.filter(
    (request, index) =>
      index < requests.length - maxObjects || Number(request.headers.get(KEPT_AT)) < oldest,
  );
  await Promise.all(dropped.map((request) => cache.delete(request, { ignoreVary: true })));
}
