/*
 * Follows a video that has to be converted before the browser can play it, up to the copy kept in
 * the cache `compatVideos`. Leaving early must end the worker and store nothing, while staying
 * must store a copy. After a reload, the video must play without the converter being requested.
 */
import { expect, type Page, test } from "@playwright/test";
import { openApp, settle } from "./person";

/** A sample whose video the browser can't decode. */
const TITLE = "旧手机开机了，里面还有那年夏天";
const CONVERTER = /\.wasm$/;

const copies = (page: Page) =>
  page.evaluate(async () => {
    const cache = await caches.open("compatVideos");
    return (await cache.keys()).map(({ url }) => new URL(url).pathname);
  });

/**
 * Waits for a picture, some progress and data beyond the current frame, then returns where the
 * first buffered range ends, in seconds.
 */
async function watch(page: Page): Promise<number> {
  const moving = await page.waitForFunction(() => {
    const video = document.querySelector("video");
    if (!video?.videoWidth || video.currentTime < 0.1) return undefined;
    if (video.readyState < video.HAVE_FUTURE_DATA) return undefined;
    return { seconds: video.buffered.end(0) };
  });
  return (await moving.jsonValue())!.seconds;
}

test("plays a video that the browser can't decode while it is converted, and keeps it", async ({
  page,
}) => {
  test.slow();
  await openApp(page);
  const found = await page.request.post("/api/v1/newPost/search/list/new", {
    data: { keyword: TITLE, page: 1, page_size: 1 },
  });
  const [{ post_id }] = (await found.json()).data.items;

  await page.goto(`/drama?postId=${post_id}`);
  // Less than 20 seconds buffered means that playback began before the whole video was converted;
  // the kept copy offers more than that below.
  expect(await watch(page)).toBeLessThan(20);
  await page.goBack();
  await settle(page);
  await expect.poll(() => page.workers().length).toBe(0);
  expect(await copies(page)).toEqual([]);

  await page.goto(`/drama?postId=${post_id}`);
  await watch(page);
  await expect
    .poll(() => copies(page), { timeout: 60_000 })
    .toEqual(["/media/films/old-phone.mp4"]);

  let isConverting = false;
  // Once true, it stays true, so a single request for the converter during the reload is enough to
  // fail.
  page.on("request", (request) => (isConverting ||= CONVERTER.test(request.url())));
  await page.reload();
  expect(await watch(page)).toBeGreaterThan(20);
  expect(isConverting).toBe(false);
});
