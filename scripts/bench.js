/**
 * The home feed beside a bare page with the same pictures, on the same machine in the same run, with the
 * processor slowed four times.
 */
import { spawn } from "node:child_process";
import { cpSync, rmSync } from "node:fs";
import { fileURLToPath } from "node:url";
import { gzipSync } from "node:zlib";
import { build } from "./build.js";
import { installBrowser, installPackages } from "./setup.js";

const PORT = process.env.PORT ?? 8378;
const APP = `http://127.0.0.1:${PORT}`;
const FOLDER = fileURLToPath(new URL("../test-results/bench", import.meta.url));
const RUNS = 15;
const SLOWDOWN = 4;

/** In the first screen's two columns. */
const CARDS = 1000;
const PIXELS_PER_CARD = 160;
/** Fast, but slow enough to see what goes by. */
const PIXELS_PER_SECOND = 2500;
const GOOD_FRAME_MS = 20;

installPackages();
if (!process.env.WEB_ROOT) build();
rmSync(FOLDER, { recursive: true, force: true });
cpSync(process.env.WEB_ROOT ?? "dist", `${FOLDER}/web`, { recursive: true });
cpSync("scripts/bare.html", `${FOLDER}/web/bare.html`);

const { chromium } = await import("@playwright/test");
const executablePath = installBrowser();
const server = spawn(process.execPath, ["--import", "tsx", "server/main.ts"], {
  env: { ...process.env, PORT: String(PORT), DATA_DIR: FOLDER, WEB_ROOT: `${FOLDER}/web` },
  stdio: "ignore",
});

try {
  await reachable(APP);
  const [bareMs, appMs] = await timesInTurns(`${APP}/bare.html`, APP);
  console.log(`first cards  ${appMs} ms, bare page ${bareMs} ms (${(appMs / bareMs).toFixed(2)}×)`);
  console.log(`script       ${await scriptSize()} KB compressed before the first tab shows`);
  const { shown, drawn, elements } = await scroll();
  console.log(`scrolling    ${shown} of 100 frames within ${GOOD_FRAME_MS} ms over ${CARDS} cards`);
  console.log(`             ${drawn} of 100 where the page itself has to draw`);
  console.log(`elements     ${Math.min(...elements)} to ${Math.max(...elements)} meanwhile`);
} finally {
  server.kill();
}

/** The median for each address. Whatever else the machine does then slows both alike. */
async function timesInTurns(...addresses) {
  const times = addresses.map(() => []);
  for (let run = 0; run < RUNS; run++)
    for (const [index, address] of addresses.entries())
      times[index].push(await timeToCards(address));
  return times.map((each) => each.toSorted((a, b) => a - b)[Math.floor(RUNS / 2)]);
}

/** Until the first cover is on the screen. */
function timeToCards(address) {
  return withPage(async (page) => {
    await page.goto(address);
    await page.waitForLoadState("networkidle");
    const time = await page.evaluate(
      () =>
        new Promise((resolve) => {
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
    page.on("response", (reply) => {
      if (reply.request().resourceType() !== "script") return;
      sizes.push(reply.body().then((body) => gzipSync(body).length));
    });
    await page.goto(APP);
    await page.getByRole("navigation", { name: "主导航" }).waitFor();
    const bytes = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
    return Math.round(bytes / 1024);
  });
}

/**
 * The frames while the feed goes by: those that reach the screen, where the browser moves what is drawn
 * already, and those in which the page's own thread could answer.
 */
function scroll() {
  return withPage(async (page, session) => {
    await makeEndless(page);
    await page.goto(APP);
    await page.getByRole("button", { name: "同意", exact: true }).click();
    await page.getByRole("dialog", { name: "每日签到" }).getByLabel("关闭").click();
    await page.waitForLoadState("networkidle");

    const frames = await recordFrames(session);
    await page.evaluate(() => {
      window.measured = { times: [], elements: [] };
      const measure = (time) => {
        measured.times.push(time);
        if (measured.times.length % 60 === 0)
          measured.elements.push(document.querySelectorAll("*").length);
        requestAnimationFrame(measure);
      };
      requestAnimationFrame(measure);
    });
    await session.send("Input.synthesizeScrollGesture", {
      x: 200,
      y: 500,
      yDistance: -CARDS * PIXELS_PER_CARD,
      speed: PIXELS_PER_SECOND,
      gestureSourceType: "mouse",
    });
    const { times, elements } = await page.evaluate(() => measured);
    return { shown: goodFrames(await frames.stop()), drawn: goodFrames(times), elements };
  });
}

/** Gives the beginnings of all frames that were brought to the screen. */
async function recordFrames(session) {
  const begun = new Map();
  const shown = [];
  session.on("Tracing.dataCollected", ({ value }) => {
    for (const { name, ts, args } of value) {
      if (name === "BeginFrame") begun.set(args.frameSeqId, ts / 1000);
      if (name === "DrawFrame") shown.push(args.frameSeqId);
    }
  });
  const includedCategories = [
    "devtools.timeline.frame",
    "disabled-by-default-devtools.timeline.frame",
  ];
  await session.send("Tracing.start", {
    transferMode: "ReportEvents",
    traceConfig: { includedCategories },
  });
  return {
    async stop() {
      const complete = new Promise((resolve) => session.once("Tracing.tracingComplete", resolve));
      await session.send("Tracing.end");
      await complete;
      return shown.map((id) => begun.get(id)).filter((time) => time !== undefined);
    },
  };
}

/** Of a hundred. */
function goodFrames(times) {
  const sorted = times.toSorted((a, b) => a - b);
  const lengths = sorted.slice(1).map((time, index) => time - sorted[index]);
  const good = lengths.filter((length) => length < GOOD_FRAME_MS).length;
  return Math.round((good / lengths.length) * 100);
}

/** The sample world has fewer posts than such a scroll needs: they come again under other names. */
async function makeEndless(page) {
  let count = 0;
  await page.route("**/newPost/tag/post/list", async (route) => {
    const response = await route.fetch();
    const reply = await response.json();
    for (const post of reply.data.items) post.post_id = `bench-${count++}`;
    await route.fulfill({ response, json: reply });
  });
}

/** A browser just started, as when somebody opens the app: nothing comes from a cache. */
async function withPage(use) {
  const browser = await chromium.launch({ executablePath });
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    const session = await page.context().newCDPSession(page);
    await session.send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
    return await use(page, session);
  } finally {
    await browser.close();
  }
}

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
