/*
 * Writes posts with pictures, a video or only text, and checks that they are kept as drafts or
 * published. Files reach the app through the browser's file chooser, with screenshots serving as
 * pictures. To see what is stored while the editor reloads or closes, the first test opens a
 * second page on the same origin and runs the app's draft storage there from a bundle. The later
 * tests stay on one page and judge by what it shows.
 */
import { expect, type Page, test } from "@playwright/test";
import { bundle } from "./bundle";
import { button, newPhone, openApp, settle, signInByPassword, signInBySms } from "./person";

/**
 * Gives only the type. The value exists once the bundle has run in the page, and only inside
 * evaluate calls there.
 */
declare const saved: typeof import("./savedBundle");

const TITLE = "请输入帖子标题...";
const TEXT = "请输入帖子内容...";

/**
 * The wait for the chooser starts before the click that opens it. All files share one screenshot
 * and differ by name: 0.png, 1.png and so on.
 */
async function choosePictures(page: Page, way: string, count: number): Promise<void> {
  const buffer = await page.screenshot();
  const choosing = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: way }).click();
  const names = Array.from({ length: count }, (_, index) => `${index}.png`);
  const files = names.map((name) => ({ name, mimeType: "image/png", buffer }));
  await (await choosing).setFiles(files);
}

async function expectPost(page: Page, title: string, text: string): Promise<void> {
  await expect(page.getByPlaceholder(TITLE)).toHaveValue(title);
  await expect(page.getByPlaceholder(TEXT)).toHaveValue(text);
  for (const name of ["查看图片1", "查看图片2"]) {
    const picture = button(page, name).locator("img");
    // A picture that is still loading or can't be read has a natural width of 0, so this shows
    // that its content has survived, not just its place.
    await expect
      .poll(() => picture.evaluate((img: HTMLImageElement) => img.naturalWidth))
      .not.toBe(0);
  }
}

test("a post is as it was left after a reload, and once the phone has ended the app", async ({
  page,
  context,
}) => {
  await openApp(page);
  await page.goto("/create_post");
  await page.getByRole("button", { name: "点击添加媒体" }).click();
  await choosePictures(page, "选择图片", 2);
  await page.getByPlaceholder(TITLE).fill("周末");
  await page.getByPlaceholder(TEXT).fill("第一行\n第二行");

  const other = await context.newPage();
  // An image address shares the app's storage without starting the app, so no second editor can
  // change the drafts.
  await other.goto("/icons/favicon.svg");
  const script = await bundle("savedBundle.ts", "saved");
  await other.evaluate(`${script}; globalThis.saved = saved; saved.GStorage.init()`);
  const drafts = () => other.evaluate(() => saved.postDrafts.latestFirst());
  const kept = async () => JSON.stringify(await drafts());
  // Both pictures and the text must be stored before the reload. JSON writes the line break as an
  // escape, so the whole draft is one line and the dots can match across it.
  await expect.poll(kept).toMatch(/\.png.+\.png.+第二行/);
  await page.reload();
  await expectPost(page, "周末", "第一行\n第二行");

  await page.getByPlaceholder(TITLE).fill("周末愉快");
  // Reloads right after typing, without waiting for the draft, so the last words must survive even
  // then.
  await page.reload();
  await expectPost(page, "周末愉快", "第一行\n第二行");
  await expect.poll(kept).toContain("周末愉快");
  await page.close();
  const [draft, ...others] = await drafts();
  // The reloads and the new title must have updated one draft instead of adding more.
  expect(others).toEqual([]);
  // Leaving the image address discards the bundle, so `drafts` can't be called from here on.
  await other.goto(`/create_post?draftId=${draft!.id}`);
  await expectPost(other, "周末愉快", "第一行\n第二行");

  await settle(other);
  await other.evaluate(() => history.back());
  await button(other, "存草稿").click();
  await expect(other.getByText("已保存到草稿箱")).toBeVisible();
  await expect(other).toHaveURL("/");
});

test("a text without a picture is stored as a draft, too", async ({ page }) => {
  await openApp(page);
  await page.goto("/create_post");
  await page.getByPlaceholder(TEXT).fill("第一行");
  await settle(page);
  await page.evaluate(() => history.back());
  await button(page, "存草稿").click();
  await expect(page.getByText("已保存到草稿箱")).toBeVisible();
});

test("says of a picture whose end is missing that it can't be opened", async ({ page }) => {
  await openApp(page);
  await page.goto("/create_post");
  await page.getByRole("button", { name: "点击添加媒体" }).click();
  const choosing = page.waitForEvent("filechooser");
  await button(page, "选择图片").click();
  // The start of the file stays intact, so it still looks like a PNG; only its last 1000 bytes are
  // gone.
  const buffer = (await page.screenshot()).subarray(0, -1000);
  await (await choosing).setFiles({ name: "cut.png", mimeType: "image/png", buffer });
  await expect(page.getByText("这张图片打不开")).toBeVisible();
});

test("a video has its own cover on a phone that saves power", async ({ page }) => {
  // Imitates a phone in power-saving mode: it plays no video, and loads a frame only after a seek.
  await page.addInitScript(() => {
    const media = HTMLMediaElement.prototype;
    media.play = () => Promise.reject(new DOMException("Not allowed", "NotAllowedError"));
    const time = Object.getOwnPropertyDescriptor(media, "currentTime")!;
    // Remembers which media elements have been sought, without keeping them alive.
    const sought = new WeakSet<object>();
    Object.defineProperty(media, "currentTime", {
      ...time,
      set(seconds: number) {
        sought.add(this);
        // The browser's own setter still does the seek; it needs the element as `this`.
        time.set!.call(this, seconds);
      },
    });
    const listen = media.addEventListener;
    media.addEventListener = function (type: string, listener: EventListener) {
      // Decided when the event fires, not when the listener is added. A listener added before the
      // seek therefore still hears a loadeddata that comes after it.
      const isHeld = () => type === "loadeddata" && !sought.has(this);
      listen.call(this, type, (event) => isHeld() || listener(event));
    };
  });
  await openApp(page);
  await page.goto("/create_post");
  await page.getByRole("button", { name: "点击添加媒体" }).click();
  const choosing = page.waitForEvent("filechooser");
  await button(page, "选择视频").click();
  await (await choosing).setFiles("server/media/films/water-views.mp4");
  await expect(page.getByRole("button", { name: /视频/ }).locator("img").first()).toBeVisible();
});

test("pictures go to the circle while the person looks around there", async ({ page }) => {
  await openApp(page);
  await button(page, "圈子").click();
  await signInBySms(page, newPhone());
  await settle(page);
  await button(page, "发圈").click();
  await button(page, "发表帖子").click();
  await page.getByRole("button", { name: "上传图片" }).click();
  await choosePictures(page, "从相册中发表", 2);
  // While the sheet closes, the app would ignore a quick second tap.
  await settle(page);
  // Without a title, the post is refused with a hint. The pictures chosen before are then
  // published by the second tap.
  await button(page, "立即发布").click();
  await expect(page.getByText("请输入帖子标题", { exact: true })).toBeVisible();

  await page.getByPlaceholder(TITLE).fill("周末");
  await page.getByPlaceholder(TEXT).fill("阳光很好");
  await button(page, "立即发布").click();
  // The circle is checked before the success message, as the person should already be there when
  // it appears.
  await expect(button(page, "圈子")).toHaveAttribute("aria-current", /.+/);
  await expect(page.getByText("发布成功！")).toBeVisible();
});

test("a generated work goes from the assets into the editor", async ({ page }) => {
  await openApp(page);
  await page.goto("/login");
  await signInByPassword(page, "13800000001", "nimbo2025");
  await expect(page).toHaveURL("/home");
  await button(page, "创作").click();
  await page.getByRole("button", { name: "从资产中发表" }).click();
  await expect(page.getByRole("heading", { name: "我的资产" })).toBeVisible();
  const works = page.locator("main", { hasText: "我的资产" }).locator("button[aria-pressed]");
  for (const index of [0, 1]) await works.nth(index).click();
  // The editor takes one work here, so tapping two must leave exactly one pressed.
  await expect(works.and(page.locator("[aria-pressed=true]"))).toHaveCount(1);
  await button(page, "确定（1/1）").click();
  await expect(page).toHaveURL("/create_post");
});
