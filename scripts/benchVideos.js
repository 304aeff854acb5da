/*
 * Measures how soon the next video plays after a swipe, how smooth the swiping is and what it
 * leaves in memory. `measureVideos` signs in, opens a video and swipes through two rounds, the
 * first with the slowed processor and a trace, the second at full speed. It then plays some of the
 * same videos in a bare element for comparison. `noteStarts` runs inside the page and collects the
 * starts in `globalThis.starts`, which the functions out here empty and read.
 */
import {
  frameLengths,
  GOOD_FRAME_MS,
  middle,
  recordFrames,
  signIn,
  withPage,
} from "./benchTools.js";

/**
 * Swipes per round; the two rounds together make the 100 videos of the printed report.
 */
const SWIPES = 50;
const BARE_STARTS = 15;
const WATCH_MS = 500;
/** A little longer than the next video takes to slide into its place. */
const TURN_MS = 260;
const PATIENCE_MS = 120_000;

/** The elements take turns, so the one that plays need not be the first. */
const hasStarted = () =>
  [...document.querySelectorAll("video")].some(({ currentTime }) => currentTime > 0.5);

export async function measureVideos(app) {
  return withPage(
    async (page, session) => {
      await page.goto(`${app}/login`);
      await page.getByRole("button", { name: "同意", exact: true }).click();
      await signIn(page);
      await page.getByRole("dialog", { name: "每日签到" }).getByLabel("关闭").click();
      await page.locator("article[data-video=true] button").first().tap();
      await page.waitForFunction(hasStarted, undefined, { timeout: PATIENCE_MS });
      await page.evaluate(noteStarts);
      // This swipe comes before the first weighing, so what it leaves in memory belongs to the
      // starting value.
      await swipe(page, session);
      const before = await weigh(session);

      const frames = await recordFrames(session);
      // `withPage` has slowed the processor, and that lasts until the rate is set to 1 below.
      const slow = await swipeOn(page, session);
      const { times, marks } = await frames.stop();
      await session.send("Emulation.setCPUThrottlingRate", { rate: 1 });
      const full = await swipeOn(page, session);
      // Must come before the page changes, as that would drop the app's objects.
      const after = await weigh(session);

      await page.goto(`${app}/bare.html`);
      // The new page has a fresh `window`, so the hooks must be set again.
      await page.evaluate(noteStarts);
      // Uses addresses that the app has just played, so both sides are timed with the same videos.
      for (const { url } of full.slice(0, BARE_STARTS)) await startBare(page, url);
      const bare = await page.evaluate(() => globalThis.starts);
      return {
        startMs: middleMs(full),
        slowStartMs: middleMs(slow),
        bareStartMs: middleMs(bare),
        inTime: goodFramesInTurns(times, marks),
        before,
        after,
      };
    },
    { isMobile: true, hasTouch: true },
  );
}

const middleMs = (starts) => Math.round(middle(starts.map(({ ms }) => ms)));

async function swipeOn(page, session) {
  // Drops the starts of earlier swipes, so that each round returns its own.
  await page.evaluate(() => (globalThis.starts = []));
  for (let count = 0; count < SWIPES; count++) await swipe(page, session);
  return page.evaluate(() => globalThis.starts);
}

/**
 * Runs in the page. `ms` is the time from the finger's latest press or release until a video plays on the
 * screen.
 */
function noteStarts() {
  globalThis.starts = [];
  let released;
  const note = (type, mark) =>
    addEventListener(
      type,
      ({ timeStamp }) => (performance.mark(mark), (released = timeStamp)),
      true,
    );
  note("pointerdown", "touched");
  note("pointerup", "released");

  const { play } = HTMLMediaElement.prototype;
  HTMLMediaElement.prototype.play = function () {
    // Each touch is used up by the first `play` after it. A `play` without a new touch isn't
    // timed.
    const since = released;
    released = undefined;
    // A frame at media time 0 can be the still first picture, so this waits for a later one. Both
    // times count from the page's start, so their difference is the delay.
    const look = (_, { mediaTime, presentationTime }) => {
      if (mediaTime === 0) this.requestVideoFrameCallback(look);
      else globalThis.starts.push({ url: this.currentSrc, ms: presentationTime - since });
    };
    if (since !== undefined) this.requestVideoFrameCallback(look);
    return play.call(this);
  };
}

/**
 * Moves a finger from 620 up to 320 in ten steps of 30 pixels, then waits 760 ms for the slide and
 * the start of playback.
 */
async function swipe(page, session) {
  const touch = (type, y) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints: y ? [{ x: 195, y }] : [] });
  await touch("touchStart", 620);
  for (let y = 590; y >= 320; y -= 30) await touch("touchMove", y);
  await touch("touchEnd");
  await page.waitForTimeout(TURN_MS + WATCH_MS);
}

/**
 * Counts only frames from each press until 260 ms after its release. A press at 1000 released at
 * 1100 covers 1000 to 1360. Lengths are taken turn by turn, so the wait between two swipes never
 * counts as one long frame.
 */
function goodFramesInTurns(times, { touched, released }) {
  const lengths = touched.flatMap((start, turn) =>
    frameLengths(times.filter((time) => time >= start && time <= released[turn] + TURN_MS)),
  );
  return Math.round((lengths.filter((ms) => ms < GOOD_FRAME_MS).length / lengths.length) * 100);
}

async function weigh(session) {
  // Without this, objects that are no longer in use would count as well.
  await session.send("HeapProfiler.collectGarbage");
  const { usedSize } = await session.send("Runtime.getHeapUsage");
  // Rounds to a tenth: 52,340,000 bytes become 52.3 MB.
  return { megabytes: Math.round(usedSize / 1e5) / 10, videos: await countVideos(session) };
}

/** Counts all video elements in memory, even those that are no longer in the page. */
async function countVideos(session) {
  const evaluate = async (method, options) => (await session.send(method, options)).result;
  const { objectId } = await evaluate("Runtime.evaluate", {
    expression: "HTMLVideoElement.prototype",
  });
  const { objects } = await session.send("Runtime.queryObjects", { prototypeObjectId: objectId });
  // `objects` is only a handle to an array inside the page, so its length has to be read there.
  const count = await evaluate("Runtime.callFunctionOn", {
    objectId: objects.objectId,
    functionDeclaration: "function () { return this.length; }",
  });
  return count.value;
}

async function startBare(page, url) {
  await page.evaluate(async (src) => {
    const video = document.createElement("video");
    Object.assign(video, { src, preload: "auto", playsInline: true });
    video.style = "position: fixed; inset: 0; width: 100%; height: 100%";
    document.body.replaceChildren(video);
    // Waits until enough has loaded, so that the measured time leaves out the download.
    await new Promise((resolve) => video.addEventListener("canplaythrough", resolve));
    addEventListener("pointerup", () => void video.play(), { once: true });
  }, url);
  await page.waitForTimeout(WATCH_MS);
  await page.touchscreen.tap(195, 400);
  await page.waitForTimeout(WATCH_MS);
}
