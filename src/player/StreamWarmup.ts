import { isPlaylist } from "./attachVideo";

/** In bytes. */
const BEGINNING = 256 * 1024;
/** How many files of a playlist are loaded, counting the header that segments may share. */
const SEGMENTS = 3;
const LIMIT_MS = 10_000;

/** Loads the beginning of a video into the browser's cache, where the player may find it. */
export const StreamWarmup = {
  async warmup(url: string, signal: AbortSignal): Promise<void> {
    if (!isPlaylist(url)) return load(url, signal, BEGINNING);
    const parts = await readPlaylist(url, signal);
    const variant = parts.find(isPlaylist);
    const segments = variant ? await readPlaylist(variant, signal) : parts;
    for (const segment of segments.slice(0, SEGMENTS)) await load(segment, signal);
  },
};

async function readPlaylist(url: string, signal: AbortSignal): Promise<string[]> {
  const response = await ask(url, signal);
  const text = await response.text();
  const quality = smallestQualityIn(text);
  const lines = quality ? [quality] : text.split(/\r?\n/);
  return lines
    .map((line) => /^#EXT-X-MAP:.*URI="([^"]+)"/.exec(line)?.[1] ?? line)
    .filter((line) => line.trim() && !line.startsWith("#"))
    .map((address) => new URL(address, response.url).href)
    .filter((address) => address.startsWith("http"));
}

/** A playlist may offer several qualities, each with a playlist of its own. */
function smallestQualityIn(playlist: string): string | undefined {
  const qualities = [...playlist.matchAll(/[:,]BANDWIDTH=(\d+).*\s+(.+)/g)];
  const [smallest] = qualities.toSorted(([, one], [, other]) => Number(one) - Number(other));
  return smallest?.[2];
}

async function load(url: string, signal: AbortSignal, bytes = Infinity): Promise<void> {
  const range = bytes < Infinity ? { range: `bytes=0-${bytes - 1}` } : undefined;
  const { body } = await ask(url, signal, range);
  const reader = body!.getReader();
  let loaded = 0;
  while (loaded < bytes) {
    const { value } = await reader.read();
    if (!value) return;
    loaded += value.length;
  }
  // Some servers send the whole file although only its beginning was requested.
  await reader.cancel();
}

async function ask(url: string, signal: AbortSignal, headers: HeadersInit = {}): Promise<Response> {
  const limited = AbortSignal.any([signal, AbortSignal.timeout(LIMIT_MS)]);
  const response = await fetch(url, { headers, priority: "low", signal: limited });
  if (!response.ok) throw new Error(`${url}: ${response.status}`);
  return response;
}
