/*
 * Sends a random file of 200 MB through the app's own upload code, which is bundled and put into
 * the page as the global `uploads`. The line breaks briefly, then for good, and later the page
 * reloads in the middle of an upload. Each new attempt takes the same file, and the last must
 * return the address of an identical copy. `arrived` gathers the part numbers from the responses
 * of all attempts, to show that finished parts aren't sent again.
 */
import { createHash, randomBytes } from "node:crypto";
import { rm, writeFile } from "node:fs/promises";
import { type CDPSession, expect, type Page, test } from "@playwright/test";
import { bundle } from "./bundle";
import { openAsNewcomer } from "./person";

// Lets the test add its own scripts to the page, whose Content-Security-Policy forbids that.
test.use({ bypassCSP: true });

declare const uploads: typeof import("./uploadBundle");
declare let sentBytes: number;

const MB = 1024 * 1024;
const SIZE = 200 * MB;
/**
 * At this rate the whole file needs about four seconds, which leaves time to cut the line at
 * chosen shares.
 */
const BYTES_PER_SECOND = 50 * MB;

async function choose(page: Page, script: string, path: string): Promise<void> {
  // `var` makes `sentBytes` a global that later `evaluate` calls share. A reload drops it together
  // with the bundle and the input, so this must run again after one.
  await page.addScriptTag({ content: `${script}; var sentBytes = 0;` });
  await page.evaluate(() => {
    document.body.innerHTML = '<input type="file">';
    return uploads.session.restoreV2AccessToken();
  });
  await page.locator("input").setInputFiles(path);
}

function upload(page: Page): Promise<string> {
  return page.evaluate(() => {
    const file = document.querySelector("input")!.files![0]!;
    const options = { onSendProgress: (sent: number) => void (sentBytes = sent) };
    // Turns a failure into its message, so that the test can start an upload, break the line and
    // only later await the outcome.
    return uploads.uploadFile(file, options).catch((failure: Error) => failure.message);
  });
}

/**
 * A share of 0.1 waits for 20 MB.
 */
const reach = (page: Page, share: number) =>
  page.waitForFunction((bytes) => sentBytes >= bytes, share * SIZE, { polling: 20 });

function setNetwork(network: CDPSession, offline: boolean) {
  return network.send("Network.emulateNetworkConditions", {
    offline,
    latency: 0,
    downloadThroughput: -1,
    uploadThroughput: BYTES_PER_SECOND,
  });
}

async function hashOfStored(url: string): Promise<string> {
  const hash = createHash("sha256");
  const { body } = await fetch(url);
  for await (const chunk of body!) hash.update(chunk);
  return hash.digest("hex");
}

test("200 MB arrive, over a line that breaks and a page that is closed", async ({
  page,
  context,
}, testInfo) => {
  test.setTimeout(120_000);
  const path = testInfo.outputPath("song.mp3");
  const bytes = randomBytes(SIZE);
  await writeFile(path, bytes);
  const script = await bundle("uploadBundle.ts", "uploads");
  const arrived: string[] = [];
  page.on("response", (response) => {
    const part = new URL(response.url()).searchParams.get("partNumber");
    // Counts a part only once the server has accepted it, so one cut off halfway may be sent
    // again.
    if (part && response.ok()) arrived.push(part);
  });

  await openAsNewcomer(page);
  const network = await context.newCDPSession(page);
  await setNetwork(network, false);
  await choose(page, script, path);

  const broken = upload(page);
  await reach(page, 0.1);
  await setNetwork(network, true);
  // An outage of half a second must be survived, while the next one lasts until the upload gives
  // up.
  await page.waitForTimeout(500);
  await setNetwork(network, false);
  await reach(page, 0.3);
  await setNetwork(network, true);
  expect(await broken).toBe("网络不可用");

  await setNetwork(network, false);
  // The reload destroys the page's context and thereby rejects this call, which nobody awaits.
  void upload(page).catch(() => "The page closes meanwhile");
  await reach(page, 0.6);
  await page.reload();

  await choose(page, script, path);
  const url = await upload(page);
  expect(await hashOfStored(url)).toBe(createHash("sha256").update(bytes).digest("hex"));
  await rm(path);
  expect(arrived.length, "no part was sent twice").toBe(new Set(arrived).size);
});
