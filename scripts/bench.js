/*
 * Measures the built app in a real browser and prints how soon its first content shows, how much
 * script it loads, how smoothly its lists scroll and how fast its videos start. The top-level code
 * runs in a fixed order: packages, build, a copy of the web files, Chromium, then a server of its
 * own on that copy. Once the server answers, the measurements follow one another, so that none
 * takes processor time from the next. Each browser visit goes through `withPage`, which gives the
 * measuring function a fresh page.
 */
import { spawn } from "node:child_process";
import { cpSync, rmSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { gzipSync } from "node:zlib";
import { GOOD_FRAME_MS, goodFrames, middle, recordFrames, signIn, withPage } from "./benchTools.js";
import { measureVideos } from "./benchVideos.js";
import { build } from "./build.js";
import { installChromium, installPackages } from "./setup.js";

/**
 * The default differs from the 8377 of the browser tests, so both servers can run side by side.
 */
const PORT = process.env.PORT ?? 8378;
const APP = `http://127.0.0.1:${PORT}`;
const FOLDER = fileURLToPath(new URL("../test-results/bench", import.meta.url));
/**
 * As the number is odd, `middle` picks a true median: the eighth of 15 sorted times.
 */
const RUNS = 15;

/** About how many cards of the home feed are scrolled past. They stand in two columns. */
const CARDS = 1000;
/**
 * Two cards share a row, so a row counts as 320 pixels. 1000 cards make 160,000 pixels, which take
 * 64 seconds at 2500 pixels per second.
 */
const PIXELS_PER_CARD = 160;
const PIXELS_PER_SECOND = 2500;
/** Each scroll's distance in pixels, and its speed. */
const CIRCLE_SCROLLS = [
  [-20_000, PIXELS_PER_SECOND],
  [-4000, 500],
  [12_000, PIXELS_PER_SECOND],
];

installPackages();
// With `WEB_ROOT` set, the folder it names is measured as it stands, and nothing is built.
if (!process.env.WEB_ROOT) build();
// The server keeps its data here too, so this must come before the copying and the server's start.
rmSync(FOLDER, { recursive: true, force: true });
cpSync(process.env.WEB_ROOT ?? "dist", `${FOLDER}/web`, { recursive: true });
// The bare page comes from the same server as the app, so both times include the same connection.
cpSync("scripts/bare.html", `${FOLDER}/web/bare.html`);

installChromium();
/**
 * The later entries win over the inherited ones, so the server uses the copy even if `WEB_ROOT`
 * names another folder.
 */
const server = spawn(process.execPath, ["--import", "tsx", "server/main.ts"], {
  env: { ...process.env, PORT: String(PORT), DATA_DIR: FOLDER, WEB_ROOT: `${FOLDER}/web` },
  stdio: "ignore",
});

// Without the `finally`, a failed measurement would leave the server running on its port.
try {
  await reachable(APP);
  const [bareMs, appMs] = await timesInTurns(`${APP}/bare.html`, APP);
  console.log(`first cards  ${appMs} ms, bare page ${bareMs} ms (${(appMs / bareMs).toFixed(2)}×)`);
  console.log(`script       ${await scriptSize()} KB compressed before the first tab shows`);
  report(`${CARDS} cards`, await scrollFeed());
  report("the circle", await scrollCircle());
  reportVideos(await measureVideos(APP));
} finally {
  server.kill();
}

/** The addresses take turns, so that other work of the machine slows both alike. */
async function timesInTurns(...addresses) {
  const times = addresses.map(() => []);
  for (let run = 0; run < RUNS; run++)
    for (const [index, address] of addresses.entries())
      times[index].push(await timeToCards(address));
  // A median keeps one unusually slow run from shifting the result.
  return times.map(middle);
}

function timeToCards(address) {
  return withPage(async (page) => {
    await page.goto(address);
    await page.waitForLoadState("networkidle");
    const time = await page.evaluate(
      () =>
        new Promise((resolve) => {
          // The page has already settled, so `buffered` is needed to get the paints from before
          // the observer existed. The last entry is the largest paint so far.
          new PerformanceObserver((list) => resolve(list.getEntries().at(-1).startTime)).observe({
            type: "largest-contentful-paint",
            buffered: true,
          });
        }),
    );
    return Math.round(time);
  });
}

function scriptSize() {
  return withPage(async (page) => {
    const sizes = [];
    // Listens before the page loads, so that the first scripts count too.
    page.on("response", (reply) => {
      if (reply.request().resourceType() !== "script") return;
      // Reading a JavaScript file fails if the browser closes first.
      sizes.push(
        reply.body().then(
          (body) => gzipSync(body).length,
          () => 0,
        ),
      );
    });
    await page.goto(APP);
    await page.getByRole("navigation", { name: "主导航" }).waitFor();
    // `sizes` holds promises, as the replies are still being read. Scripts that arrive after this
    // point don't count.
    const bytes = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
    return Math.round(bytes / 1024);
  });
}

function scrollFeed() {
  return withPage(async (page, session) => {
    // The route must stand before the page loads, or the first reply would keep its own ids.
    await makeEndless(page);
    await page.goto(APP);
    await page.getByRole("button", { name: "同意", exact: true }).click();
    await page.getByRole("dialog", { name: "每日签到" }).getByLabel("关闭").click();
    await page.waitForLoadState("networkidle");
    const measured = await scroll(page, session, [[-CARDS * PIXELS_PER_CARD, PIXELS_PER_SECOND]]);
    // Frames are recorded even when the gesture moves nothing, so a feed still at its top must not
    // pass as a smooth one.
    const place = await page.locator('[role="feed"]').evaluate(({ scrollTop }) => scrollTop);
    if (place === 0) throw new Error("The feed didn't scroll");
    return measured;
  });
}

/**
 * Scrolls down 20,000 pixels, slowly down another 4000, then back up 12,000, which takes about 21
 * seconds.
 */
function scrollCircle() {
  return withPage(async (page, session) => {
    await page.goto(APP);
    await page.getByRole("button", { name: "同意", exact: true }).click();
    await page.getByRole("button", { name: "圈子" }).click();
    await signIn(page);
    await page.waitForLoadState("networkidle");
    return scroll(page, session, CIRCLE_SCROLLS);
  });
}

/**
 * Measures the same scrolling twice: by the frames that the browser's trace reports, and by the
 * animation callbacks that the page itself gets.
 */
async function scroll(page, session, ways) {
  const frames = await recordFrames(session);
  await page.evaluate(() => {
    window.measured = { times: [], elements: [] };
    const measure = (time) => {
      measured.times.push(time);
      // Counting walks the whole document, so it happens at one callback in 60 to disturb the
      // scrolling little.
      if (measured.times.length % 60 === 0)
        measured.elements.push(document.querySelectorAll("*").length);
      requestAnimationFrame(measure);
    };
    requestAnimationFrame(measure);
  });
  for (const [yDistance, speed] of ways)
    await session.send("Input.synthesizeScrollGesture", {
      x: 200,
      y: 500,
      yDistance,
      speed,
      gestureSourceType: "mouse",
    });
  // Read before the trace ends, as the callbacks go on while its data is collected.
  const { times, elements } = await page.evaluate(() => measured);
  const shown = await frames.stop();
  return { shown: goodFrames(shown.times), drawn: goodFrames(times), elements };
}

function report(list, { shown, drawn, elements }) {
  console.log(`scrolling    ${shown} of 100 frames within ${GOOD_FRAME_MS} ms through ${list}`);
  console.log(`             ${drawn} of 100 where the page itself has to draw`);
  console.log(`elements     ${Math.min(...elements)} to ${Math.max(...elements)} meanwhile`);
}

function reportVideos({ startMs, slowStartMs, bareStartMs, inTime, before, after }) {
  const ratio = (startMs / bareStartMs).toFixed(2);
  console.log(
    `next video   ${startMs} ms after a swipe, bare element ${bareStartMs} ms (${ratio}×)`,
  );
  console.log(`             ${slowStartMs} ms with the processor slowed`);
  console.log(`swiping      ${inTime} of 100 frames within ${GOOD_FRAME_MS} ms`);
  console.log(`100 videos   ${before.megabytes} to ${after.megabytes} MB of objects meanwhile`);
  console.log(`             ${before.videos} to ${after.videos} video elements`);
}

/** Gives the sample posts new ids in each reply, so that the feed leaves out none as a repeat. */
async function makeEndless(page) {
  // The count goes on from reply to reply: after ten posts, the next reply starts at `bench-10`.
  let count = 0;
  await page.route("**/newPost/tag/post/list", async (route) => {
    const response = await route.fetch();
    const reply = await response.json();
    for (const post of reply.data.items) post.post_id = `bench-${count++}`;
    await route.fulfill({ response, json: reply });
  });
}

/**
 * Any HTTP reply counts, even an error status, as `fetch` fails only when no reply comes. The 100
 * pauses alone allow the server ten seconds.
 */
async function reachable(address) {
  for (let attempt = 0; attempt < 100; attempt++) {
    const answered = await fetch(address).then(
      () => true,
      () => false,
    );
    if (answered) return;
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  throw new Error(`Nothing answers at ${address}`);
}
