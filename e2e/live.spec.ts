/*
 * Checks what reaches the app without a tap or leaves it unasked: pushes and their badge, consent,
 * the check-in popup and the return of the connection. Pushes go to people made by openAsSomebody,
 * and closeDevices cleans up after each test. Where a test loads a page and then pushes, it first
 * waits for the page's new socket. The last group starts its own server for each test, so that it
 * can be stopped, started again and listened to.
 */
import { resolve } from "node:path";
import { expect, type Page, test } from "@playwright/test";
import { createServer } from "../server/createServer";
import {
  button,
  closeDevices,
  field,
  newPhone,
  nextSocket,
  openAsSomebody,
  settle,
  signInBySms,
} from "./person";

/**
 * The closing word boundary keeps short names from matching longer ones: "/ws?x=1" matches, "/wsx"
 * does not.
 */
const NEEDS_CONSENT = /\/(ws|event\/track|home\/init|home\/ge\/tui|geo\/province|user\/activity)\b/;

test.afterEach(closeDevices);

/** The number of unread messages. Every new user has some. */
async function unread(page: Page): Promise<number> {
  const tab = page.getByRole("navigation").getByRole("button", { name: /条未读/ });
  // Reads the digits at the start of the tab's text, so "3条未读" gives 3. Without any unread message
  // no button matches and the read waits until it times out.
  return Number.parseInt((await tab.textContent()) ?? "");
}

test("a push moves the badge of the person it is for, and of nobody else", async ({
  browser,
  baseURL,
}) => {
  const one = await openAsSomebody(browser, baseURL);
  const other = await openAsSomebody(browser, baseURL);
  // Both counts are taken before the push, as new users already start with some messages.
  const [before, othersBefore] = [await unread(one.page), await unread(other.page)];
  await one.push();
  await expect.poll(() => unread(one.page)).toBe(before + 1);
  // Read only after the first badge has moved, so the push has demonstrably arrived somewhere by
  // then.
  expect(await unread(other.page)).toBe(othersBefore);
});

test("a tapped push opens above a page with typed text, and closes all other pages", async ({
  browser,
  baseURL,
}) => {
  const { page, push } = await openAsSomebody(browser, baseURL);
  // Started before the page loads and awaited after, so the push isn't sent until the new page has
  // its connection.
  const socket = nextSocket(page);
  await page.goto("/text-to-video");
  await socket;
  const idea = field(page, "请输入您想要生成的视频内容描述...");

  // With text typed, one step back returns to the form with the text intact; with the field empty,
  // it lands on home. The second round starts on the form where the first one ended.
  for (const [text, route, below] of [
    ["雨里等人的猫", "/messages/likes", "/text-to-video"],
    ["", "/messages/fans", "/home"],
  ] as const) {
    await idea.fill(text);
    await push(`${route}?id=3`);
    await page.getByRole("button", { name: "上首页了" }).click();
    await expect(page).toHaveURL(route);
    await settle(page);
    await page.goBack();
    await expect(page).toHaveURL(below);
    if (text) await expect(idea).toHaveValue(text);
  }
});

test("a page with a picked picture stays open like one with typed text, until the picture is removed", async ({
  browser,
  baseURL,
}) => {
  const { page, push } = await openAsSomebody(browser, baseURL);
  const socket = nextSocket(page);
  await page.goto("/post_upload");
  await socket;
  const leave = async () => {
    await settle(page);
    await page.goBack();
  };

  await page.getByRole("button", { name: "点击添加媒体" }).click();
  const chooser = page.waitForEvent("filechooser");
  await button(page, "选择图片").click();
  await (await chooser).setFiles("server/media/pictures/tulips.webp");
  const remove = button(page, "移除图片1");
  await expect(remove).toBeVisible();

  await push("/messages/likes?id=3");
  await page.getByRole("button", { name: "上首页了" }).click();
  await expect(page).toHaveURL("/messages/likes");
  await leave();
  await expect(page).toHaveURL("/post_upload");
  // Going back with a picture in place brings up a question, and 继续编辑 stays on the page. Once the
  // picture is removed, the same step leaves without asking.
  await leave();
  await button(page, "继续编辑").click();

  await remove.click();
  await leave();
  await expect(page).toHaveURL("/");
});

test("nothing that needs consent leaves the device before it is given", async ({ page }) => {
  const sent: string[] = [];
  const note = (url: string) => NEEDS_CONSENT.test(url) && sent.push(new URL(url).pathname);
  // Listening on the context also catches requests made outside this page. Sockets don't show up
  // as requests there, so the next line notes them separately.
  page.context().on("request", (request) => note(request.url()));
  page.on("websocket", (socket) => note(socket.url()));

  await page.goto("/");
  await expect(button(page, "同意")).toBeVisible();
  // An absence can't be polled for: the list is empty at first anyway, so the app gets two seconds
  // in which to send something.
  await page.waitForTimeout(2000);
  expect(sent).toEqual([]);

  await button(page, "同意").click();
  // Also proves that the pattern does match the app's calls, without which the empty list above
  // would mean little.
  await expect.poll(() => sent).toContain("/api/v2/home/event/track");
  await expect.poll(() => sent).toContain("/api/v2/home/init");
});

test("shows the check-in popup until it is closed, and again to a guest who logs in from it", async ({
  page,
}) => {
  const reminder = page.getByRole("dialog", { name: "每日签到" });
  await page.goto("/");
  await button(page, "同意").click();
  await reminder.getByRole("button", { name: "立即签到" }).click();
  await signInBySms(page, newPhone());
  await reminder.waitFor();
  await page.reload();
  await reminder.getByLabel("关闭").click();
  await settle(page);
  // Returning at "commit" leaves time to listen for the province call. Waiting for the full load
  // could let its answer pass before the next line.
  await page.reload({ waitUntil: "commit" });
  await page.waitForResponse("**/api/v1/geo/province");
  await page.waitForTimeout(1500);
  await expect(reminder).toHaveCount(0);
});

test("lets a newcomer see the feed before the check-in popup covers it", async ({ page }) => {
  const reminder = page.getByRole("dialog", { name: "每日签到" });
  let isFeedGiven = false;
  // Delays the feed by six seconds and raises the flag just before passing it on. A popup that
  // came earlier, say after three seconds, would find the flag still false.
  await page.route("**/newPost/tag/post/list", async (route) => {
    await page.waitForTimeout(6000);
    isFeedGiven = true;
    await route.fallback();
  });
  await page.goto("/");
  await button(page, "同意").click();
  await expect(reminder).toBeVisible();
  expect(isFeedGiven).toBe(true);
});

test.describe("with a server of its own", () => {
  // The closing-page test waits for an active service worker, so workers must be permitted here.
  test.use({ serviceWorkers: "allow" });

  let server: ReturnType<typeof createServer>;
  let received: string[];

  // Port 0 lets the system pick a free one, and the returned address tells which. A restart passes
  // the old port, so the open page finds the server where it was. The shared variable then holds
  // the newest server, which afterEach closes.
  function startServer(dataDir: string, port = 0): Promise<string> {
    server = createServer({
      hasDevCalls: true,
      dataDir,
      webRoot: resolve(process.env.WEB_ROOT || "dist"),
    });
    // Records each request's parsed body as text; preHandler runs after parsing. The hook has to
    // be added before the server listens.
    server.addHook("preHandler", async ({ body }) => void received.push(JSON.stringify(body)));
    return server.listen({ host: "127.0.0.1", port });
  }

  test.beforeEach(() => void (received = []));
  test.afterEach(() => server.close());

  test("comes back by itself after the server was away", async ({ browser }, testInfo) => {
    const dataDir = testInfo.outputPath("data");
    const address = await startServer(dataDir);
    const { page, push } = await openAsSomebody(browser, address);
    const before = await unread(page);

    // Watches for the new connection before the old one is cut, so a quick return isn't missed.
    // The restart uses the same data folder, which keeps the person and the unread count.
    const socket = nextSocket(page);
    await server.close();
    await startServer(dataDir, Number(new URL(address).port));
    await socket;
    await push();
    await expect.poll(() => unread(page)).toBe(before + 1);
  });

  test("counts the last visit to a tab as the page closes", async ({ browser }, testInfo) => {
    const { page } = await openAsSomebody(browser, await startServer(testInfo.outputPath("data")));
    await page.waitForFunction(() => navigator.serviceWorker.controller?.state === "activated");
    // Leaves the page so that it is torn down. What it sends while closing is looked for on the
    // server, which outlives it.
    await page.goto("about:blank");
    await expect.poll(() => received.join()).toContain("bottom_tab_bar_tab_mine_click");
  });
});
