/*
 * Lets two signed-in users chat on separate devices and checks what each of them sees, also when
 * the line, the storage or a request fails. openChat signs both in and returns a function that
 * opens their chat, write and sendPictures act on one page, and talk reads the messages from the
 * other. Long chats are made through /dev/chat before the pages open them. Messages cross from one
 * device to the other in their own time, so their arrival is polled for.
 */
import { readFile, writeFile } from "node:fs/promises";
import { expect, type Page, type Route, test } from "@playwright/test";
import { button, closeDevices, openAsSomebody, putAway, takeUp } from "./person";

const PICTURE = "server/media/covers/whale-1.webp";

// Slow, since each test first signs in two users on separate devices.
test.slow();
test.afterEach(closeDevices);

async function write(page: Page, text: string): Promise<void> {
  await page.getByRole("textbox", { name: "消息" }).fill(text);
  await button(page, "发送").click();
}

async function sendPictures(page: Page, ...files: string[]): Promise<void> {
  const choosing = page.waitForEvent("filechooser");
  await button(page, "更多").click();
  await button(page, "照片").click();
  await (await choosing).setFiles(files);
}

/** The texts of the chat's messages, with "图" for each picture that has loaded. */
const talk = (page: Page) =>
  page.getByRole("article").evaluateAll((rows) =>
    rows.map((row) => {
      const picture = row.querySelector<HTMLImageElement>("[aria-label=查看图片] img");
      // The width is 0 until the picture has loaded. The entry is false until then, so a
      // comparison with "图" fails and the poll goes on.
      return picture ? picture.naturalWidth > 0 && "图" : row.querySelector("p")?.textContent;
    }),
  );

/** Whether the browser's cache has this URL. Runs in the page. */
const isCached = (url: string) =>
  fetch(url, { cache: "only-if-cached", mode: "same-origin" }).then(
    ({ ok }) => ok,
    () => false,
  );

/**
 * The list scrolls from its end: 0 shows the newest message, and a negative value lies above it.
 * Scrolling by 600 sets -600, and a number beyond the list's length stops at the oldest message.
 */
const scrollTo = (page: Page, pixelsAboveEnd: number) =>
  page
    .getByRole("feed")
    .evaluate((list, pixels) => (list.parentElement!.scrollTop = -pixels), pixelsAboveEnd);

async function talkTo(page: Page, id: string): Promise<void> {
  await page.goto(`/chat/${id}`);
  await expect(page.getByRole("heading", { name: /^用户/ })).toBeVisible();
}

/** Signs in two users. `open` opens their chat on both devices. */
async function openChat(...given: Parameters<typeof openAsSomebody>) {
  const [one, other] = await Promise.all([openAsSomebody(...given), openAsSomebody(...given)]);
  // Opening is a step of its own, so that a test can first make messages, add scripts or listen
  // for requests.
  const open = () => Promise.all([talkTo(one.page, other.id), talkTo(other.page, one.id)]);
  return { one, other, open };
}

test("two people chat, through a lost line and a reload", async ({ browser, baseURL }) => {
  const { one, other, open } = await openChat(browser, baseURL);
  await open();

  await write(one.page, "在吗？");
  await expect.poll(() => talk(other.page)).toEqual(["在吗？"]);
  await sendPictures(other.page, PICTURE);
  await expect.poll(() => talk(one.page)).toEqual(["在吗？", "图"]);

  await one.page.context().setOffline(true);
  await write(one.page, "真好看");
  await expect(one.page.getByText("网络中断，请检查网络")).toBeVisible();
  await one.page.context().setOffline(false);
  await button(one.page, "重新发送").click();

  const whole = ["在吗？", "图", "真好看"];
  await expect.poll(() => talk(other.page)).toEqual(whole);
  // The message that failed must be replaced by the one sent again, not stay beside it.
  await expect(button(one.page, "重新发送")).toHaveCount(0);
  await Promise.all([one.page.reload(), other.page.reload()]);
  await expect.poll(() => talk(one.page)).toEqual(whole);
  await expect.poll(() => talk(other.page)).toEqual(whole);
});

test("a picture's small copy has no metadata, and stays out of the browser's cache", async ({
  browser,
  baseURL,
}, testInfo) => {
  const { one, other, open } = await openChat(browser, baseURL);
  await open();
  const place = "31.2304N 121.4737E";
  const telling = testInfo.outputPath("telling.webp");
  // Adds a place as plain text behind the picture's bytes. The file still shows as a picture,
  // while a copy that was passed on unchanged would contain the text.
  await writeFile(telling, Buffer.concat([await readFile(PICTURE), Buffer.from(place)]));
  await sendPictures(one.page, telling);

  const { page } = other;
  await expect.poll(() => talk(page)).toEqual(["图"]);
  const thumbnail = (await button(page, "查看图片").locator("img").getAttribute("src"))!;
  // Checks both the address as the page uses it and the one without its query, since a browser
  // caches them separately.
  const addresses = [thumbnail, thumbnail.split("?")[0]!];
  // Fetching the address in the page also gives the browser the opportunity to cache it, without
  // which the check below would prove little.
  const whole = await page.evaluate(async (url) => (await fetch(url)).text(), addresses[1]!);
  // A WebP file begins with "RIFF". An error text wouldn't contain the place either, so this makes
  // sure that a picture came back.
  expect(whole).toMatch(/^RIFF/);
  expect(whole).not.toContain(place);

  // The browser's own cache mustn't hold the pictures, since a logout can't empty it.
  for (const address of addresses) expect(await page.evaluate(isCached, address)).toBe(false);
});

test("a message is read out, and copied by a finger that rests on it", async ({
  browser,
  baseURL,
}) => {
  const { one, other, open } = await openChat(browser, baseURL);
  const { page } = other;
  // Blocks "contextmenu" events, which some phones never send for a long press.
  await page.addInitScript(() =>
    addEventListener("contextmenu", (event) => event.stopImmediatePropagation(), true),
  );
  await open();
  await write(one.page, "明早七点见");
  // A status region is announced by screen readers, so the text has to appear there as well as in
  // the list.
  await expect(page.getByRole("status").getByText("明早七点见")).toBeAttached();

  const words = (await page.getByRole("article").getByText("明早七点见").boundingBox())!;
  const finger = { x: words.x + 20, y: words.y + 10 };
  // Sends raw touch events through Chromium's protocol, so that the finger can stay down between
  // touchStart and touchEnd.
  const devices = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchEnd", ...touchPoints: object[]) =>
    devices.send("Input.dispatchTouchEvent", { type, touchPoints } as never);
  await touch("touchStart", finger);
  await expect(page.getByText("已复制")).toBeVisible();
  await touch("touchEnd");
  // The first notice must be gone, or the check at the end could pass without a second copy.
  await expect(page.getByText("已复制")).toBeHidden();

  // Like Safari, lets the page copy only during a tap, which a long press isn't.
  await page.evaluate(() => {
    const { clipboard } = navigator;
    // Bound to its clipboard, since the browser's function fails when it is called without it.
    const copy = clipboard.writeText.bind(clipboard);
    clipboard.writeText = async (text) => {
      if (window.event?.type !== "click") throw new DOMException("No tap", "NotAllowedError");
      return copy(text);
    };
  });
  await touch("touchStart", finger);
  // The copy during the long press is refused, so the app has to offer a button, whose click is a
  // tap that may copy.
  await expect(button(page, "复制")).toBeVisible();
  await touch("touchEnd");
  await button(page, "复制").click();
  await expect(page.getByText("已复制")).toBeVisible();
});

test("a message is read once it has been in sight", async ({ browser, baseURL }) => {
  const { one, other, open } = await openChat(browser, baseURL);
  const { page } = one;
  const data = { user_id: one.id, peer_id: other.id, count: 60 };
  expect((await page.request.post("/dev/chat", { data })).ok()).toBe(true);
  // Follows the highest message that the page has reported as read. The listener is in place
  // before the chat opens, so it sees the first report too.
  let readSeq = 0;
  page.on("request", (request) => {
    if (request.url().endsWith("/read")) readSeq = request.postDataJSON().read_seq;
  });
  await open();
  await expect.poll(() => readSeq).toBe(60);

  // Each pair takes the newest messages out of sight and back: behind another page, by scrolling
  // up, and by putting the app away.
  const ways = [
    [
      () =>
        button(page, /^用户.*的主页$/)
          .last()
          .click(),
      () => page.goBack(),
    ],
    [() => scrollTo(page, 600), () => scrollTo(page, 0)],
    [() => putAway(page), () => takeUp(page)],
  ] as const;
  for (const [index, [leave, comeBack]] of ways.entries()) {
    const former = readSeq;
    await leave();
    for (const text of [`急事${index}`, `回我电话${index}`]) {
      await write(other.page, text);
      // Finds the message by its text alone, since elements on a covered page have no role.
      await expect(page.getByText(text, { exact: true })).toBeAttached();
    }
    // Both messages have arrived, but neither may count as read while it is out of sight.
    expect(readSeq).toBe(former);
    await comeBack();
    // Two messages are written in each round, so the number goes from 60 to 62, 64 and then 66.
    await expect.poll(() => readSeq).toBe(former + 2);
  }
});

test("a full device can still send pictures and texts", async ({ browser, baseURL }) => {
  const { one, other, open } = await openChat(browser, baseURL);
  await open();
  const devices = await one.page.context().newCDPSession(one.page);
  const { origin } = new URL(one.page.url());
  // Leaves the app 1000 bytes of storage, too few to keep the pictures on the device, so sending
  // mustn't depend on storing them first.
  await devices.send("Storage.overrideQuotaForOrigin", { origin, quotaSize: 1000 });
  await sendPictures(one.page, PICTURE, PICTURE);
  await expect.poll(() => talk(other.page)).toEqual(["图", "图"]);
  await write(one.page, "看到了吗？");
  await expect.poll(() => talk(other.page)).toEqual(["图", "图", "看到了吗？"]);
});

test("what is being read stays in its place when older and newer messages come", async ({
  browser,
  baseURL,
}) => {
  const { one, other, open } = await openChat(browser, baseURL);
  const data = { user_id: one.id, peer_id: other.id, count: 120 };
  expect((await one.page.request.post("/dev/chat", { data })).ok()).toBe(true);
  await open();

  const { page } = one;
  const placeOf = async (text: RegExp) => (await page.getByText(text).boundingBox())?.y;

  // The first request for older messages fails, and the second is answered later.
  const tries: Route[] = [];
  await page.route("**/dm/conversations/messages", (route) => {
    // A request for the newest messages names no message to start before, so it passes.
    if (!route.request().postDataJSON().before_seq) return route.continue();
    // push returns the new length: 1 for the first request, which is aborted, and 2 for the
    // second, which stays pending until the test continues it.
    return tries.push(route) === 1 ? route.abort() : undefined;
  });
  await expect(page.getByText(/^倒数第 1 条/)).toBeVisible();
  await scrollTo(page, 1e6);
  await page.getByText("历史消息加载失败，请稍后重试").click();
  await expect.poll(() => tries.length).toBe(2);
  const oldest = /^倒数第 50 条/;
  const before = await placeOf(oldest);
  // The reply comes only now, after the place of the oldest message has been measured.
  await tries[1]!.continue();
  // The older message is above the visible part, so it is only looked for in the document.
  await expect(page.getByText(/^倒数第 51 条/)).toBeAttached();
  // The list grows upwards by the older messages, but what was on the screen mustn't move by a
  // pixel.
  expect(await placeOf(oldest)).toBe(before);

  // Away from the end, a new message mustn't pull the list down to itself.
  await scrollTo(page, 600);
  const recent = /^倒数第 12 条/;
  const beforeNews = await placeOf(recent);
  await write(other.page, "刚到");
  await expect(page.getByRole("article").getByText("刚到")).toBeAttached();
  expect(await placeOf(recent)).toBe(beforeNews);
});

test("the list doesn't jump under the finger when older messages load", async ({
  browser,
  baseURL,
}) => {
  const { one, other, open } = await openChat(browser, baseURL);
  const data = { user_id: one.id, peer_id: other.id, count: 400 };
  expect((await one.page.request.post("/dev/chat", { data })).ok()).toBe(true);
  await open();
  const { page } = one;
  await expect(page.getByText(/^倒数第 1 条/)).toBeVisible();

  // Measures the longest way that a message moves from one frame to the next.
  await page.getByRole("feed").evaluate((list) => {
    // Holds each message's place in the former frame by its key. A message that has just been
    // added has no former place, so its way counts as 0, and only those that were already there
    // can raise the maximum.
    let former = new Map<string, number>();
    list.dataset.longestWay = "0";
    const measure = () => {
      const rows = [...list.querySelectorAll<HTMLElement>("article")];
      const places = new Map(rows.map((row) => [row.dataset.key!, row.getBoundingClientRect().y]));
      const ways = [...places].map(([key, y]) => Math.abs(y - (former.get(key) ?? y)));
      // Keeps the maximum on the element, where the test can read it as data-longest-way after the
      // scrolling.
      list.dataset.longestWay = String(Math.max(Number(list.dataset.longestWay), ...ways));
      former = places;
      requestAnimationFrame(measure);
    };
    measure();
  });
  const devices = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...touchPoints: object[]) =>
    devices.send("Input.dispatchTouchEvent", { type, touchPoints } as never);
  // Drags on until a message numbered between 200 and 399 from the end is there, which takes
  // several loads of older messages.
  while ((await page.getByText(/^倒数第 [23]\d\d 条/).count()) === 0) {
    await touch("touchStart", { x: 200, y: 150 });
    // Moves down in steps of 30 pixels from 150 to 570, so one drag covers 420 pixels.
    for (let y = 150; y < 600; y += 30) await touch("touchMove", { x: 200, y });
    await touch("touchEnd");
  }
  // A whole drag is 420 pixels long, so the finger's own movement stays well below this limit,
  // while a list that loses its place by many rows goes beyond it.
  expect(Number(await page.getByRole("feed").getAttribute("data-longest-way"))).toBeLessThan(1000);
});
