import { expect, type Page, type Route, test } from "@playwright/test";
import { button, openApp, passReview, settle, signInByPassword } from "./person";

const AUTHOR = { phone: "13800000002", password: "nimbo2025" };
const POST_CALL = "**/api/v1/newPost/info";

let video: string;
let picture: string;

// Runs outside any single test, so it makes a request context of its own and disposes of it at the
// end. The tests need both ids, hence both posts are finished before it returns.
test.beforeAll(async ({ playwright, baseURL }) => {
  const request = await playwright.request.newContext({ baseURL });
  const login = await request.post("/api/v2/login/password", { data: AUTHOR });
  const headers = { authorization: `Bearer ${(await login.json()).data}` };

  // A video sends its file as a string, a picture post sends a list. The post passes its review
  // before the id is handed out, because the tests also open it as people other than its author.
  async function publish(content_type: string, file: string): Promise<string> {
    const reply = await request.post("/api/v1/newPost/create", {
      headers,
      data: {
        content_type,
        title: "潮汐来信",
        description: "海边的第一封信",
        type: 2,
        cover_url: "/media/art/tide.svg",
        video_url: content_type === "VIDEO" ? file : [file],
      },
    });
    const { post_id } = (await reply.json()).data;
    await passReview(request, post_id);
    return post_id;
  }

  [video, picture] = await Promise.all([
    publish("VIDEO", "/media/films/water-views.mp4"),
    publish("IMAGE_SET", "/media/art/tide.svg"),
  ]);
  await request.dispose();
});

/**
 * Plays an installed app that the system hands links to. The fake launchQueue keeps the callback
 * the app registers as window.launch, and the returned function calls it with a link as targetURL.
 */
async function openInstalledApp(page: Page): Promise<(link: string) => Promise<void>> {
  // Has to come before openApp, because an init script takes effect only for documents loaded
  // after it was added.
  await page.addInitScript(() => {
    const value = { setConsumer: (launch: unknown) => Object.assign(window, { launch }) };
    Object.defineProperty(window, "launchQueue", { value });
  });
  await openApp(page);
  // Until the app has registered its callback there is no window.launch, and a link sent too early
  // would throw.
  await page.waitForFunction(() => "launch" in window);
  return (link) =>
    page.evaluate((targetURL) => {
      (window as unknown as { launch(launch: object): void }).launch({ targetURL });
    }, link);
}

/**
 * Goes back exactly one step, so a link that left an extra entry in the history fails here. It
 * leaves the page on home, which the callers may build on.
 */
async function expectHomeBelow(page: Page): Promise<void> {
  await settle(page);
  await page.goBack();
  await settle(page);
  await expect(page.getByRole("navigation", { name: "主导航" })).toBeVisible();
  await expect(page).toHaveURL(/\/(home)?$/);
}

test("shows a shared video to a newcomer, who agrees to the terms on the way into the app", async ({
  page,
}) => {
  const calls: string[] = [];
  page.on("request", (request) => {
    // Pages, scripts and pictures don't count, only paths under api, auth or ws.
    const { pathname } = new URL(request.url());
    if (/^\/(api|auth|ws)\//.test(pathname)) calls.push(pathname);
  });
  await page.goto(`/nimboMobile/#/post/video/${video}?user_code=K7`);
  await expect(page.getByRole("heading", { name: "潮汐来信" })).toBeVisible();
  await expect(page).toHaveURL(`/video/${video}`);
  // Longer than the app waits before it asks for consent.
  await page.waitForTimeout(1500);
  await expect(page.getByRole("dialog")).toHaveCount(0);
  // The exact list shows two things: nothing but the post was asked for before consent, and it was
  // asked for once.
  expect(calls).toEqual(["/api/v1/newPost/info"]);

  await button(page, "打开").click();
  await button(page, "打开应用").click();
  // Refusing closes the dialog without blocking the visitor: the next tap on 打开应用 asks again.
  await button(page, "不同意").click();
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await button(page, "打开应用").click();
  await button(page, "同意").click();
  await expect(page).toHaveURL(`/drama?postId=${video}`);
  // After a reload the address alone has to bring the post back.
  await page.reload();
  await expect(page.getByRole("article", { name: "潮汐来信" })).toBeVisible();
  await expect(page).toHaveURL(`/drama?postId=${video}`);
  await expectHomeBelow(page);
});

test("opens a shared picture for a member", async ({ page }) => {
  await openApp(page);
  await button(page, "我的").click();
  await signInByPassword(page, AUTHOR.phone, AUTHOR.password);
  await expect(page).toHaveURL("/home");
  await page.goto(`/nimboMobile/#/post/image/${picture}`);
  await expect(page.getByRole("heading", { name: "图片详情" })).toBeVisible();
  await expect(page).toHaveURL(`/post/${picture}`);
  await expectHomeBelow(page);
});

test("opens what WeChat asks for, once", async ({ page }) => {
  await openApp(page);
  // The JSON's path becomes the page and its post_id a query parameter. Once the visitor has gone
  // back home, the reload must not open the post a second time.
  await page.goto(`/?wechat=${JSON.stringify({ path: "circle/post", post_id: picture })}`);
  await expect(page).toHaveURL(`/circle/post?post_id=${picture}&type=1`);
  await expectHomeBelow(page);
  await page.reload();
  await settle(page);
  await expect(page).toHaveURL(/\/(home)?$/);
});

test("opens a link over a fresh start page while the app is in use", async ({ page, baseURL }) => {
  const launch = await openInstalledApp(page);
  await button(page, "我的").click();
  await settle(page);
  await launch(`${baseURL}/post/${video}`);
  // The same link again. One step back must still reach home, so the repeat may not add a second
  // entry.
  await launch(`${baseURL}/post/${video}`);
  await expect(page).toHaveURL(`/drama?postId=${video}`);
  await expectHomeBelow(page);
});

test("follows a second link that comes while the first is on its way", async ({
  page,
  baseURL,
}) => {
  const launch = await openInstalledApp(page);
  let held: Route | undefined;
  // Keeps the video's call pending by storing its route without answering it, while calls for
  // other posts go through.
  await page.route(POST_CALL, async (route) => {
    if (route.request().postData()?.includes(video)) held = route;
    else await route.continue();
  });
  await launch(`${baseURL}/post/${video}`);
  // Makes sure the first link is really on its way before the second one starts.
  await expect.poll(() => held !== undefined).toBe(true);
  await launch(`${baseURL}/post/${picture}`);
  await expect(page).toHaveURL(`/post/${picture}`);

  // The wait begins before the held call is let go, so its answer can't be missed. That late
  // answer must then leave the picture in place.
  const late = page.waitForResponse(POST_CALL);
  await held?.continue();
  await late;
  await settle(page);
  await expect(page).toHaveURL(`/post/${picture}`);
  await expectHomeBelow(page);
});

test("opens a post by its address once the server is out of trouble", async ({ page }) => {
  await openApp(page);
  await page.route(POST_CALL, (route) => route.fulfill({ status: 503 }));
  await page.goto(`/post/${picture}`);
  await expect(button(page, "重试")).toBeVisible();
  // Nobody taps 重试 afterwards: the page has to try again by itself once calls get through.
  await page.unroute(POST_CALL);
  await expect(page.getByRole("heading", { name: "潮汐来信" })).toBeVisible();
});

test("ends on the error view for a malformed link", async ({ page, baseURL }) => {
  const launch = await openInstalledApp(page);
  const problem = page.getByRole("heading", { name: "当前深链暂时无法打开" });

  // One case per kind: a script instead of an address, a foreign host, a path that climbs upwards,
  // a broken percent sequence, and a foreign address inside a known link.
  for (const link of [
    "javascript:document.title='seized'",
    "https://evil.test/post/1",
    `nimbo://post/../../api/${video}`,
    `${baseURL}/post/%E0%A4%A`,
    `nimbo://activity-webview?url=${encodeURIComponent("https://evil.test")}`,
  ]) {
    await launch(link);
    // The heading is the same for every link, so the address is compared first. It proves that the
    // view belongs to this link and not to the one before.
    await expect(page).toHaveURL(({ searchParams }) => searchParams.get("rawLink") === link);
    await settle(page);
    await expect(problem).toBeVisible();
  }
  // Had the script link been run, the title would now read "seized".
  await expect(page).toHaveTitle("澜朵");
  for (const address of ["/post/%E0%A4%A", "/activity-webview?title=活动&url=https://evil.test"]) {
    await page.goto(address);
    await expect(problem).toBeVisible();
  }
  await page.goto("/circle/post?post_id=gone");
  await expect(page.getByText("帖子不存在或已删除")).toBeVisible();
  await button(page, "返回首页").click();
  await expect(page).toHaveURL("/home");
});
