/*
 * Tests the home feed under touch, failing requests, a missing network and a login. The helpers
 * find the feed by its accessible name, read titles and scroll position from it, and move it with
 * simulated fingers. Most tests take a snapshot of titles or places first, disturb the page, and
 * compare. Routes and response listeners are set up before the step that triggers the request, as
 * a later one would miss it.
 */
import { type CDPSession, expect, type Page, test } from "@playwright/test";
import { button, newPhone, openApp, settle, signInBySms, smsCode } from "./person";

const FEED_CALL = "**/api/v1/newPost/tag/post/list";

const feed = (page: Page, name = "推荐") => page.getByRole("feed", { name });
/**
 * Cards with 参与活动 are left out, so titles, places and indexes refer to the remaining cards alone.
 */
const card = (page: Page, name?: string) =>
  feed(page, name).getByRole("article").filter({ hasNotText: "参与活动" });

/**
 * Index 3 is the fourth card, so waiting for it ensures that there are four titles to compare.
 */
async function titles(page: Page): Promise<string[]> {
  await expect(card(page).nth(3)).toBeVisible();
  return (await card(page).locator("p").allInnerTexts()).slice(0, 4);
}

const scrollTop = (page: Page) => feed(page).evaluate((element) => element.scrollTop);

/**
 * Sends raw touch events over the DevTools protocol, which needs a Chromium browser. Each move
 * goes a tenth of the way: from 650 to 150 the finger passes 600, 550 and so on. Adding 0.1
 * repeatedly ends a hair below 1, so the tenth move still runs and practically reaches the target.
 */
async function drag(page: Page, from: [number, number], to: [number, number]): Promise<void> {
  const finger: CDPSession = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove", share: number) => {
    const [x, y] = from.map((start, axis) => start + (to[axis]! - start) * share);
    return finger.send("Input.dispatchTouchEvent", { type, touchPoints: [{ x: x!, y: y! }] });
  };
  await touch("touchStart", 0);
  for (let share = 0.1; share <= 1; share += 0.1) {
    await touch("touchMove", share);
    // About one frame between moves gives the drag a duration instead of a single jump.
    await page.waitForTimeout(16);
  }
  await finger.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
}

/**
 * The list may glide on after the finger has left. The position counts as final once two readings,
 * 400 ms apart, are equal, so callers can compare it exactly later.
 */
async function scrollDown(page: Page): Promise<number> {
  for (let time = 0; time < 2; time++) await drag(page, [200, 650], [200, 150]);
  let top: number;
  do {
    top = await scrollTop(page);
    await page.waitForTimeout(400);
  } while (top !== (await scrollTop(page)));
  return top;
}

test("shows the first cards before the app is there, and then the same ones", async ({ page }) => {
  // Holds the app's script back until an article is visible, so the titles read here come from the
  // page before that script has run. The handler fills `early`, which is declared below it; that
  // works because no request is made until `openApp`.
  await page.route("**/assets/bootstrapApp-*.js", async (route) => {
    await expect(page.locator("article").first()).toBeVisible();
    early = await page.locator("article p").allTextContents();
    await route.continue();
  });
  let early: string[] = [];
  await openApp(page);
  expect(early.length).toBeGreaterThan(3);
  for (const title of early)
    await expect(feed(page).getByText(title, { exact: true }).first()).toBeVisible();
});

test("keeps the place in a list while other topics, tabs and pages are visited", async ({
  page,
}) => {
  await openApp(page);
  const before = await scrollDown(page);
  expect(before).toBeGreaterThan(300);

  // A drag to the left leads on to 短剧, and one to the right leads back. From 推荐, a further drag to
  // the right changes the tab to 关注. The ends differ by 5 pixels in height, so the path isn't
  // perfectly level.
  await drag(page, [340, 500], [40, 505]);
  await expect(button(page, "短剧")).toHaveAttribute("aria-current", "true");
  await expect(card(page, "短剧").first()).toBeInViewport();
  await drag(page, [40, 500], [340, 505]);
  await expect(button(page, "推荐")).toHaveAttribute("aria-current", "true");
  await expect(feed(page)).toBeInViewport({ ratio: 1 });
  await drag(page, [40, 500], [340, 505]);
  await expect(button(page, "关注").first()).toHaveAttribute("aria-current", "true");
  await button(page, "发现").click();
  await expect(button(page, "发现")).toHaveAttribute("aria-current", "true");

  await button(page, "搜索").click();
  await settle(page);
  await page.goBack();
  await settle(page);
  // Compares exact pixels, which is why both the scrolling and the return had to settle first.
  expect(await scrollTop(page)).toBe(before);
});

test("gives up pictures that were scrolled past, so that those in sight needn't wait", async ({
  page,
}) => {
  await openApp(page);
  // The handler never answers, so these requests stay open. A failed one then means that the page
  // gave it up, not that the server refused it.
  await page.route("**/media/covers/**", () => undefined);
  const givenUp = page.waitForEvent("requestfailed", (request) =>
    request.url().includes("/media/covers/"),
  );
  // Each scroll to the end can make the list longer, so the jump is repeated until the position is
  // beyond 15,000 pixels.
  await expect(async () => {
    await feed(page).evaluate((list) => list.scrollTo(0, list.scrollHeight));
    expect(await scrollTop(page)).toBeGreaterThan(15_000);
  }).toPass();
  await givenUp;
});

test("keeps the posts when a refresh fails, and brings others when it doesn't", async ({
  page,
}) => {
  await openApp(page);
  const before = await titles(page);
  await page.route(FEED_CALL, (route) => route.abort());
  await drag(page, [200, 300], [200, 420]);
  await expect(page.getByText(/^加载数据失败/)).toBeVisible();
  await expect(page.getByText("正在显示之前的内容")).toHaveCount(0);
  expect(await titles(page)).toEqual(before);

  await page.unroute(FEED_CALL);
  // The second pull waits until the indicator of the failed refresh is gone, so that the two
  // refreshes don't overlap.
  await expect(page.getByRole("progressbar", { name: "正在刷新" })).toHaveCount(0);
  await drag(page, [200, 300], [200, 420]);
  await expect.poll(() => titles(page)).not.toEqual(before);
});

test.describe("once the app is kept", () => {
  test.use({ serviceWorkers: "allow" });

  test("opens without a network on the posts of the last visit", async ({ page, context }) => {
    await openApp(page);
    // A page has no controller until a service worker takes charge of it. The reload that follows
    // is the visit whose posts are expected offline.
    await page.waitForFunction(() => navigator.serviceWorker.controller?.state === "activated");
    await page.reload();
    const [first = ""] = await titles(page);
    await context.setOffline(true);
    await page.reload();
    await expect(feed(page).getByText(first, { exact: true }).first()).toBeVisible();
    await expect(page.getByText("网络不佳，正在显示之前的内容")).toBeVisible();
  });
});

test("keeps every card in its place through a login", async ({ page }) => {
  await openApp(page);
  await expect(feed(page).getByText("参与活动")).toBeVisible();
  // Lists title and position of the cards that begin above the lower edge of the window. Sorting
  // makes the order of the elements irrelevant, so a card may move in the document as long as it
  // stays in place on screen.
  const places = () =>
    card(page).evaluateAll((cards) =>
      cards
        .map((one) => ({
          title: one.querySelector("p")?.innerText,
          place: one.getBoundingClientRect(),
        }))
        .filter(({ place }) => place.top < innerHeight)
        .map(({ title, place }) => `${title} ${place.left} ${place.top}`)
        .toSorted(),
    );
  const before = await places();
  await card(page).first().getByRole("button", { name: /^赞/ }).click();
  await signInBySms(page, newPhone());
  await settle(page);
  await page.waitForLoadState("networkidle");
  expect(await places()).toEqual(before);
});

test("corrects the hearts of cards that stay through a login", async ({ page }) => {
  const phone = newPhone();
  const firstAnswer = page.waitForResponse(FEED_CALL);
  await openApp(page);
  const [first, second] = (await (await firstAnswer).json()).data.items;
  // From here on the feed answers with one post under a foreign id. Such an answer can't tell that
  // the second post is liked, so its heart has to be corrected in another way.
  const items = [{ ...first, post_id: "another" }];
  await page.route(FEED_CALL, (route) =>
    route.fulfill({ json: { success: true, data: { items } } }),
  );

  // The like is given outside the page, by the account that signs in there afterwards. The page
  // itself therefore doesn't know of it.
  const post = (path: string, data: object, headers = {}) =>
    page.request.post(`/api/${path}`, { data, headers });
  await post("v2/login/phone/sms", { phone });
  const sms_code = await smsCode(page.request, phone);
  const { data: token } = await (await post("v2/login/phone", { phone, sms_code })).json();
  const like = { post_id: second.post_id, action_type: "LIKE" };
  await post("v1/posts/interactions", like, { authorization: `Bearer ${token}` });

  // A guest's tap opens the login. It must not count as a like itself, or two cards would be
  // marked below instead of one.
  await card(page).getByRole("button", { name: /^赞/ }).first().click();
  await signInBySms(page, phone);
  const marked = card(page).filter({ has: page.getByRole("button", { pressed: true }) });
  await expect(marked).toHaveCount(1);
  await expect(marked).toContainText(second.title);
});

test("takes a like back that is refused, and asks a guest to log in first", async ({ page }) => {
  await openApp(page);
  const heart = card(page).first().getByRole("button", { name: /^赞/ });
  await heart.click();
  await signInBySms(page, newPhone());
  await expect(page.getByText("验证码已发送，请注意查收")).toHaveCount(0);
  // The refusal arrives as an ordinary reply with `success: false`, so the app has to read the
  // body to notice it.
  await page.route("**/posts/interactions", (route) =>
    route.fulfill({ json: { success: false, message: "操作过于频繁" } }),
  );
  await heart.click();
  await expect(page.getByText("操作失败，请检查网络")).toBeVisible();
  await expect(heart).toHaveAttribute("aria-pressed", "false");
});
