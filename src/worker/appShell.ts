import { bestEffort } from "../kernel/bestEffort";
import { savesData } from "../platform/networkType";
import { askCaches, fromCaches, patience } from "./askCaches";
import type { FetchEvent } from "./scope";

/** Set by the build: its name, and its scripts and styles, except for large ones that few people need. */
declare const BUILD: string;
declare const BUILD_FILES: readonly string[];

const PREFIX = "app-";
const CURRENT = PREFIX + BUILD;
const START_PAGE = "/";
/** A page with an HTML file of its own, which the app shows in a frame. */
const FRAMED_PAGE = "/privacy-policy.html";
/** Leaves most of a slow line to the pages. */
const FILES_AT_ONCE = 2;

export async function keepBuild(): Promise<void> {
  // The browser tries again on a later visit.
  if (savesData()) throw new Error("The phone saves data");
  const cache = await caches.open(CURRENT);
  const files = BUILD_FILES.values();
  const keepNext = async (): Promise<void> => {
    for (const file of files)
      await cache.put(file, (await askCaches(file)) ?? (await fetchFile(file)));
  };
  await Promise.all(Array.from({ length: FILES_AT_ONCE }, keepNext));
  await cache.put(FRAMED_PAGE, await fetchFile(FRAMED_PAGE));
  // The start page comes last, since it marks the build as complete.
  await cache.put(START_PAGE, await fetchFile(START_PAGE));
}

/** Deletes old builds except for the last complete one, from which an open page may still need files. */
export async function dropOldBuilds(): Promise<void> {
  const builds = (await caches.keys()).filter((name) => name.startsWith(PREFIX));
  const older = builds.slice(0, builds.indexOf(CURRENT));
  const pages = await Promise.all(
    older.map((cacheName) => caches.match(START_PAGE, { cacheName, ignoreVary: true })),
  );
  const previous = older.findLast((_, index) => pages[index]);
  await Promise.all(older.filter((name) => name !== previous).map((name) => caches.delete(name)));
}

/**
 * Answers from any cached build, so that an open page finds the files it began with. A file never changes,
 * since its name contains a hash of its content.
 */
export function answerAsset({ request }: FetchEvent): Promise<Response> {
  return fromCaches(request.url, async () => {
    const response = await fetch(request);
    if (response.ok) {
      const copy = response.clone();
      bestEffort(caches.open(CURRENT).then((cache) => cache.put(request.url, copy)));
    }
    return response;
  });
}

export async function answerPage(event: FetchEvent): Promise<Response> {
  const network = fetchPage(event);
  event.waitUntil(network.catch(() => {}));
  const response = await Promise.race([network, patience()]).catch(() => undefined);
  if (response && response.status < 500) return response;
  const page = event.request.destination === "iframe" ? FRAMED_PAGE : START_PAGE;
  return fromCaches(page, () => network, CURRENT);
}

async function fetchPage({ preloadResponse, request }: FetchEvent): Promise<Response> {
  const preloaded = await preloadResponse;
  // Firefox returns a failed preload as a response of type "error".
  return preloaded && preloaded.type !== "error" ? preloaded : fetch(request);
}

async function fetchFile(file: string): Promise<Response> {
  const response = await fetch(file, { priority: "low" });
  if (!response.ok) throw new Error(`${file}: ${response.status}`);
  return response;
}
