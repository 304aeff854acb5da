/*
 * Gives the benchmarks a slowed browser page, a login, a record of frames and the arithmetic for
 * their results. `withPage` passes a page and its DevTools session to a function; `recordFrames`
 * traces through that session, and the times from its `stop` go to `goodFrames` or `frameLengths`.
 */
import { installChromium } from "./setup.js";

/**
 * At 60 frames per second, a frame lasts 16.7 ms and a skipped one stretches that to 33.3, so 20
 * tells them apart.
 */
export const GOOD_FRAME_MS = 20;
const SLOWDOWN = 4;

/** Each call starts a new browser, so that its cache is empty. */
export async function withPage(use, options = {}) {
  // Imported only now, as `bench.js` installs the packages first.
  const { chromium } = await import("@playwright/test");
  const browser = await chromium.launch({ executablePath: installChromium() });
  try {
    const viewport = { width: 390, height: 844 };
    const page = await browser.newPage({ viewport, ...options });
    const session = await page.context().newCDPSession(page);
    await session.send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
    // Without `await`, the browser would close while `use` is still working.
    return await use(page, session);
  } finally {
    await browser.close();
  }
}

export async function signIn(page) {
  const button = (name) => page.getByRole("button", { name, exact: true });
  await button("密码登录").click();
  await page.getByPlaceholder("请输入手机号").fill("13800000001");
  await page.getByPlaceholder("请输入登录密码").fill("nimbo2025");
  await page.getByRole("checkbox").check();
  await button("立即登录").click();
}

/** Records the start of each frame that reached the screen, and the page's own performance marks by name. */
export async function recordFrames(session) {
  const begun = new Map();
  const shown = [];
  const marks = {};
  session.on("Tracing.dataCollected", ({ value }) => {
    for (const { name, cat, ts, args } of value) {
      // Trace times are in microseconds, and the results in milliseconds.
      if (name === "BeginFrame") begun.set(args.frameSeqId, ts / 1000);
      if (name === "DrawFrame") shown.push(args.frameSeqId);
      if (cat === "blink.user_timing") (marks[name] ??= []).push(ts / 1000);
    }
  });
  const includedCategories = [
    "devtools.timeline.frame",
    "disabled-by-default-devtools.timeline.frame",
    "blink.user_timing",
  ];
  await session.send("Tracing.start", {
    transferMode: "ReportEvents",
    traceConfig: { includedCategories },
  });
  return {
    async stop() {
      // Listens before asking for the end, so that the event can't be missed.
      const complete = new Promise((resolve) => session.once("Tracing.tracingComplete", resolve));
      await session.send("Tracing.end");
      await complete;
      // Pairs the events by id only now that all have arrived. A frame that began before the trace
      // has no start and drops out.
      const times = shown.map((id) => begun.get(id)).filter((time) => time !== undefined);
      return { times, marks };
    },
  };
}

/**
 * Starts at 0, 16, 32 and 64 give lengths of 16, 16 and 32, so 67 of 100 are good.
 */
export function goodFrames(times) {
  const lengths = frameLengths(times);
  const good = lengths.filter((length) => length < GOOD_FRAME_MS).length;
  return Math.round((good / lengths.length) * 100);
}

export function frameLengths(times) {
  const sorted = times.toSorted((a, b) => a - b);
  return sorted.slice(1).map((time, index) => time - sorted[index]);
}

/**
 * Of an even count, takes the upper of the two in the middle: 3 from 1, 2, 3 and 4.
 */
export const middle = (numbers) =>
  numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)];
