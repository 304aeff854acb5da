import { isOutOfSpace } from "../kernel/isOutOfSpace";
import { IMAGE_CACHE } from "../media/imageCache";
import type { SeenPicture } from "../media/SeenPicture";
import { stableCacheKey } from "../media/stableKey";
import { askCaches, patience } from "./askCaches";
import type { FetchEvent } from "./scope";

const MAX_AGE_MS = 7 * 24 * 60 * 60 * 1000;
/**
 * The header that tells when a picture was cached. It is on the request, since some replies can't be changed.
 */
const KEPT_AT = "x-kept-at";
const MOST_PICTURES = 1000;
const LONGEST_ARRIVAL_MS = 20_000;
const TRIM_EVERY = 50;

/** Pictures on their way into the cache, by their keys in it. */
const arriving = new Map<string, Promise<void>>();
const closedOrigins = new Set<string>();
/** Replies that the worker can't recognise as pictures. */
const unjudged = new Map<string, Response>();
let newPictures = 0;

export async function answerImage(event: FetchEvent): Promise<Response> {
  const { request } = event;
  const key = stableCacheKey(request.url);

  const arrival = arriving.get(key);
  if (arrival) await Promise.race([arrival, patience(LONGEST_ARRIVAL_MS)]);
  const known = await askCaches(key, IMAGE_CACHE);
  if (known && maySee(request, known)) return known;

  const response = fetchImage(request);
  event.waitUntil(letOthersWait(key, keepIfPicture(key, response)));
  return response;
}

function letOthersWait(key: string, work: Promise<void>): Promise<void> {
  const stored = work.finally(() => arriving.delete(key));
  arriving.set(key, stored);
  return stored;
}

/** An "opaque" reply can be shown but not read. A request in CORS mode needs one that can be read. */
function maySee(request: Request, picture: Response): boolean {
  return request.mode !== "cors" || picture.type !== "opaque";
}

/** Gets a reply that the worker can read, if the server allows that, to see whether it is a picture. */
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

/** Never fails, so that a picture that can't be cached still shows. */
async function keepIfPicture(key: string, response: Promise<Response>) {
  const copy = await response.then(
    (picture) => (picture.ok || picture.type === "opaque" ? picture.clone() : undefined),
    () => undefined,
  );
  if (copy?.headers.get("content-type")?.startsWith("image/")) await keep(key, copy);
  else if (copy) unjudged.set(key, copy);
}

/** Caches a reply only if a page could show it as a picture. */
export async function judgePicture({ address, isPicture }: SeenPicture): Promise<void> {
  const key = stableCacheKey(address);
  const copy = unjudged.get(key);
  unjudged.delete(key);
  if (copy && isPicture) await letOthersWait(key, keep(key, copy));
}

async function keep(key: string, copy: Response): Promise<void> {
  const request = new Request(key, { headers: { [KEPT_AT]: String(Date.now()) } });
  try {
    const cache = await caches.open(IMAGE_CACHE);
    await cache.put(request, copy).catch(async (error: unknown) => {
      if (isOutOfSpace(error)) await trim(cache, MOST_PICTURES / 2);
    });
    if (newPictures++ % TRIM_EVERY === 0) await trim(cache, MOST_PICTURES);
  } catch {
    // At worst, the picture is downloaded again the next time.
  }
}

async function trim(cache: Cache, maxObjects: number): Promise<void> {
  const requests = await cache.keys();
  const oldest = Date.now() - MAX_AGE_MS;
  const dropped = requests.filter(
    (request, index) =>
      index < requests.length - maxObjects || Number(request.headers.get(KEPT_AT)) < oldest,
  );
  await Promise.all(dropped.map((request) => cache.delete(request, { ignoreVary: true })));
}
