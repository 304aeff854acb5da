/*
 * Runs the warm-up against a stubbed `fetch` that answers from a table and notes the paths in
 * order.
 */
import { expect, it, vi } from "vitest";
import { StreamWarmup } from "./StreamWarmup";

/**
 * The large quality comes first and has the lower average, 100 against 200, so neither its place
 * nor `AVERAGE-BANDWIDTH` may decide.
 */
const FILES: Record<string, string> = {
  "/film.m3u8": `#EXTM3U
#EXT-X-STREAM-INF:AVERAGE-BANDWIDTH=100,BANDWIDTH=900,CODECS="avc1,mp4a"
large/index.m3u8
#EXT-X-STREAM-INF:BANDWIDTH=200
small/index.m3u8`,
  "/small/index.m3u8": `#EXTM3U
#EXT-X-MAP:URI="init.mp4"
#EXTINF:2,
0.m4s
#EXTINF:2,
1.m4s
#EXTINF:2,
2.m4s`,
};

it("loads the beginning of the smallest quality, wherever the playlist names it", async () => {
  const asked: string[] = [];
  vi.stubGlobal("fetch", async (url: string) => {
    const { pathname } = new URL(url);
    asked.push(pathname);
    // A `Response` made by hand has no address, but `readPlaylist` resolves relative lines against
    // `response.url`.
    return Object.defineProperty(new Response(FILES[pathname] ?? ""), "url", { value: url });
  });
  await StreamWarmup.warmup("https://media.test/film.m3u8", new AbortController().signal);
  // The header counts as one of the three files, so `2.m4s` isn't asked for.
  expect(asked).toEqual([
    "/film.m3u8",
    "/small/index.m3u8",
    "/small/init.mp4",
    "/small/0.m4s",
    "/small/1.m4s",
  ]);
});
