/** Start-up beside a bare page, on the same machine in the same run, with the processor slowed four times. */
import { spawn } from "node:child_process";
import { createServer } from "node:http";
import { gzipSync } from "node:zlib";
import { build } from "./build.js";
import { installBrowser, installPackages } from "./setup.js";

const PORT = 8378;
const APP = `http://127.0.0.1:${PORT}`;
const RUNS = 7;
const SLOWDOWN = 4;

const BARE_PAGE = `<!doctype html><meta name=viewport content="width=device-width">
<h1>首页</h1><p>敬请期待</p><nav>首页 圈子 创作 消息 我的</nav>`;

installPackages();
build();
const { chromium } = await import("@playwright/test");
const server = spawn(process.execPath, ["--import", "tsx", "server/main.ts"], {
  env: { ...process.env, PORT: String(PORT), DATA_DIR: "test-results/bench" },
  stdio: "ignore",
});
const bare = createServer((_, reply) => {
  reply.setHeader("content-type", "text/html; charset=utf-8");
  reply.end(BARE_PAGE);
}).listen(0, "127.0.0.1");
const browser = await chromium.launch({ executablePath: installBrowser() });

try {
  await reachable(APP);
  const bareMs = await median(`http://127.0.0.1:${bare.address().port}`);
  const appMs = await median(APP);
  console.log(`bare page   ${bareMs} ms until its content shows`);
  console.log(`app         ${appMs} ms until the home tab shows (${(appMs / bareMs).toFixed(1)}×)`);
  console.log(`script      ${await scriptSize()} KB compressed before the first tab shows`);
} finally {
  await browser.close();
  server.kill();
  bare.close();
}

async function median(address) {
  const times = [];
  for (let run = 0; run < RUNS; run++) times.push(await timeToContent(address));
  return times.toSorted((a, b) => a - b)[Math.floor(RUNS / 2)];
}

/** A new browser profile each time, so nothing comes from a cache. */
async function timeToContent(address) {
  const { page, close } = await openPage();
  await page.goto(address);
  await page.getByText("首页").first().waitFor();
  const time = await page.evaluate(
    () => performance.getEntriesByName("first-contentful-paint")[0]?.startTime,
  );
  await close();
  return Math.round(time);
}

async function scriptSize() {
  const { page, close } = await openPage();
  const sizes = [];
  page.on("response", (reply) => {
    if (reply.request().resourceType() !== "script") return;
    sizes.push(reply.body().then((body) => gzipSync(body).length));
  });
  await page.goto(APP);
  await page.getByText("首页").first().waitFor();
  const bytes = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  await close();
  return Math.round(bytes / 1024);
}

async function openPage() {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
  const page = await context.newPage();
  const session = await context.newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: SLOWDOWN });
  return { page, close: () => context.close() };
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
