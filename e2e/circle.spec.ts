/*
 * Drives the circle's post feed and checks which video plays, where a list opens, and how a card
 * and the opened post hand pictures, sound and counts to each other. Each test calls openCircle,
 * which leaves a signed-in user on the 最热 list with a visible card; routes that change the
 * server's answers are set before that call. Tests find the playing card by the video element
 * inside it and remember it by its aria-label, because the element can move on to another card. To
 * reach a card further down, they use scrollTo, which scrolls until the wanted element exists.
 */
import { expect, type Locator, type Page, test } from "@playwright/test";
import {
  button,
  comeToRest,
  drag,
  field,
  inReach,
  newPhone,
  openApp,
  passReview,
  settle,
  showWideFilms,
  signInBySms,
} from "./person";

/**
 * A locator is looked up anew at each use, so it stays valid when the list is drawn again.
 */
const feed = (page: Page) => page.getByRole("feed", { name: "最热" });

/**
 * The tap on 圈子 comes first because the login appears in answer to it. The last line waits for a
 * card, so callers can measure or scroll the list right away.
 */
async function openCircle(page: Page): Promise<void> {
  await openApp(page);
  await button(page, "圈子").click();
  await signInBySms(page, newPhone());
  await settle(page);
  await expect(feed(page).getByRole("article").first()).toBeVisible();
}

/**
 * Both lists are taken in a single call, so no scroll or change of video can fall between them.
 * Playing videos are sought in the whole document, so one that plays outside the list is noticed
 * too.
 */
const videos = (page: Page) =>
  feed(page).evaluate((list) => {
    const { top, bottom } = list.getBoundingClientRect();
    const inSight = [...list.querySelectorAll("[data-video]")].filter((video) => {
      const box = video.getBoundingClientRect();
      // Any overlap counts: in a list from 100 to 700, a box from 650 to 900 is visible, while one
      // that starts at 700 isn't.
      return box.bottom > top && box.top < bottom;
    });
    const playing = [...document.querySelectorAll("video")].filter(({ paused }) => !paused);
    const [playingCards, cardsInSight] = [playing, inSight].map((elements) =>
      elements.map((element) => element.closest("article")?.ariaLabel),
    );
    return { playing: playingCards!, inSight: cardsInSight! };
  });

test("plays one of the visible videos wherever a scroll ends, and none if none is visible", async ({
  page,
}) => {
  await openCircle(page);
  const played = new Set<string | null | undefined>();
  // Mixes short steps, leaps and both directions. In a list that is long enough, the offsets run
  // from 1300 to 3100, 7100 and 8300, then back to 5300 and 4100.
  for (const way of [1300, 600, 600, 600, 4000, 600, 600, -3000, -600, -600]) {
    await feed(page).evaluate((list, top) => list.scrollBy({ top, behavior: "smooth" }), way);
    // Gives the smooth scroll time to end. If it takes longer, toPass repeats the whole reading.
    await page.waitForTimeout(700);
    await expect(async () => {
      const { playing, inSight } = await videos(page);
      // Three visible videos call for one playing, and no visible video for none.
      expect(playing).toHaveLength(Math.min(inSight.length, 1));
      // Reads as "what plays is among what is visible". An empty `playing` passes as well.
      expect(inSight).toEqual(expect.arrayContaining(playing));
      played.add(playing[0]);
    }).toPass();
  }
  // Without this, a list that never showed a video would pass the loop above, since zero playing
  // is right there.
  expect(played.size).toBeGreaterThan(3);
});

test("an author finds their new post at once in the latest list, and can comment on it once it is reviewed", async ({
  page,
}) => {
  await openCircle(page);
  await button(page, "发圈").click();
  await page.getByRole("button", { name: "发表长文" }).click();
  await settle(page);
  await page.getByPlaceholder("请输入帖子标题").fill("钟楼旁的一天");
  await page.getByRole("textbox", { name: "帖子内容" }).click();
  // The text goes to whatever has the focus, hence the click on the field before it.
  await page.keyboard.insertText("今天钟又慢了三分钟。");
  await button(page, "立即发布").click();
  await expect(page.getByText("发布成功")).toBeVisible();
  await settle(page);
  await button(page, "最新").click();
  // A post of an earlier try may be further down.
  await button(page, "查看 钟楼旁的一天").first().click();
  // page.url() in the next step doesn't wait, so the address must have changed by then.
  await expect(page).toHaveURL(/post_id=|\/post\//);
  // Takes the id from the address as its first run of 36 letters, digits, underscores or hyphens.
  await passReview(page.request, /[\w-]{36}/.exec(page.url())![0]);
  await expect(field(page, "说点什么...")).toBeVisible();
});

/**
 * Scrolls down by 500 pixels per try and gives the list up to a second to show the element. It
 * scrolls at least once and only downwards, so `wanted` has to lie below. An element counts as
 * visible here even if it is still outside the list's visible part; tests that need more check it
 * themselves.
 */
async function scrollTo(list: Locator, wanted: Locator): Promise<void> {
  await expect(async () => {
    await list.evaluate((element) => element.scrollBy({ top: 500 }));
    await expect(wanted).toBeVisible({ timeout: 1000 });
  }).toPass();
}

test("opens a list at its top, even if another list showed the same post, and plays its video", async ({
  page,
}) => {
  await openCircle(page);
  const playing = feed(page).locator("article:has(video)");
  await scrollTo(feed(page), playing);
  // `playing` matches whichever card holds a video at the moment, so the title is kept to find the
  // same post in the other list.
  const title = await playing.getAttribute("aria-label");
  await button(page, "最新").click();
  const latest = page.getByRole("feed", { name: "最新" });
  await scrollTo(latest, latest.getByRole("article", { name: title! }));
  // Listening starts before the tap, or a quick request would be missed. Page 1 shows that the
  // list is loaded from its beginning instead of being continued.
  const asked = page.waitForRequest(
    (request) => request.url().endsWith("/tag/post/list") && request.postDataJSON().page === 1,
  );
  await button(page, "最热").click();
  await asked;
  await expect(feed(page).getByRole("article").first()).toBeVisible();
  await expect(feed(page)).toHaveJSProperty("scrollTop", 0);
  await scrollTo(feed(page), playing);
  await expect(playing.locator("video")).toHaveJSProperty("paused", false);
});

test("starts the next video muted after one that was heard", async ({ page }) => {
  await openCircle(page);
  const playing = feed(page).locator("article:has(video)");
  await scrollTo(feed(page), playing);
  await playing.getByRole("button", { name: "声音" }).click();
  await expect(playing.locator("video")).toHaveJSProperty("muted", false);
  const title = await playing.getAttribute("aria-label");
  // Leaves out the card that was heard, so the scroll ends only when another card holds the video.
  // `playing` then means that other card.
  await scrollTo(feed(page), feed(page).locator(`article:has(video):not([aria-label="${title}"])`));
  await expect(playing.locator("video")).toHaveJSProperty("muted", true);
});

test("goes on with a video, its sound and its counts where the video feed left them", async ({
  page,
}) => {
  await openCircle(page);
  const card = feed(page).locator("article:has(video)");
  await scrollTo(feed(page), card);
  await card.getByRole("button", { name: "声音" }).click();
  const title = await card.getAttribute("aria-label");
  // Found by title instead of by its video, so that it means the same card even while the video is
  // elsewhere.
  const comments = feed(page)
    .getByRole("article", { name: title! })
    .getByRole("button", { name: /^评论/ });
  const before = await comments.innerText();
  // The time makes the words unique, so a comment from an earlier try can't satisfy the check
  // below.
  const words = `路过${Date.now()}`;

  await card.getByRole("button", { name: "播放视频" }).click();
  await settle(page);
  // The card in the list can bear the same name; `last` takes the article that comes later in the
  // document.
  const shown = page.getByRole("article", { name: title! }).last();
  await shown.getByRole("button", { name: "发条友善的评论~" }).click();
  await page.getByRole("textbox").fill(words);
  await button(page, "发送").click();
  await expect(page.getByText(words)).toBeVisible();
  await settle(page);
  // Moves the playing video to a known point, by which the card can be told to go on instead of
  // starting again.
  await page.evaluate(() => {
    for (const video of document.querySelectorAll("video"))
      if (!video.paused) video.currentTime = 4;
  });
  await page.goBack();
  await page.goBack();
  const state = () =>
    card.locator("video").evaluate(({ paused, muted, currentTime }: HTMLVideoElement) => ({
      isLoud: !paused && !muted,
      isFurther: currentTime >= 4,
    }));
  // Sound and position must be right in the same reading.
  await expect.poll(state, { intervals: [100] }).toEqual({ isLoud: true, isFurther: true });
  // A count of 12 before must read 13 now, without a reload of the list.
  await expect(comments).toHaveText(String(Number(before) + 1));
});

test("gives a video a frame of its own shape, whatever cover its author has chosen", async ({
  page,
}) => {
  // A square picture, while no video is square.
  await page.route(/\/films\/.+\.webp/, (route) =>
    route.continue({ url: new URL("/media/pictures/noodles.webp", route.request().url()).href }),
  );
  await openCircle(page);
  const waiting = feed(page).locator("[data-video][data-here=false]").first();
  await scrollTo(feed(page), waiting);
  // Grows with the distance from a square: a frame of 300 by 400 gives 0.25, a square one 0. A
  // frame shaped by the replaced cover would therefore stay below 0.1.
  const squareness = () =>
    waiting.evaluate((frame) => Math.abs(frame.clientWidth / frame.clientHeight - 1));
  await expect.poll(squareness).toBeGreaterThan(0.1);

  const video = feed(page).locator("[data-video] video");
  await scrollTo(feed(page), video);
  // Until the video's size is known, this is 0 divided by 0. NaN is not less than 0.01, so the
  // poll goes on.
  const difference = () =>
    video.evaluate((element: HTMLVideoElement) => {
      const { width, height } = element.closest("[data-video]")!.getBoundingClientRect();
      return Math.abs(width / height - element.videoWidth / element.videoHeight);
    });
  await expect.poll(difference).toBeLessThan(0.01);
});

test("plays the first video after a refresh, though the former one is still visible", async ({
  page,
}) => {
  // Two cards with a wide video fit on the screen.
  await showWideFilms(page);
  // Read by the route at each request, so changing it affects the next loading and not the list
  // already shown.
  let isRefreshed = false;
  await page.route("**/newPost/tag/post/list", async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    const posts = json.data.items as { content_type: string }[];
    const [first, second] = posts.filter(({ content_type }) => content_type === "VIDEO");
    // Cuts the list down to the same two videos and only swaps them after the refresh. This needs
    // at least two videos in the server's answer.
    json.data.items = isRefreshed ? [second, first] : [first, second];
    await route.fulfill({ response, json });
  });
  await openCircle(page);
  const cards = feed(page).getByRole("article");
  const playing = cards.filter({ has: page.locator("video") });
  const former = await playing.getAttribute("aria-label");
  isRefreshed = true;
  await drag(page, 200, 260, 340, 420);
  // Proves that the new order has arrived. Otherwise the last check could pass on the old list,
  // whose first card may well be playing.
  await expect(cards.nth(1)).toHaveAttribute("aria-label", former!);
  await expect(cards.nth(1).locator("[data-video]")).toBeInViewport();
  await expect(cards.first().locator("video")).toHaveJSProperty("paused", false);
});

test("moves 发圈 aside while the user scrolls down, and back on the way up", async ({ page }) => {
  await openCircle(page);
  const publishing = button(page, "发圈");
  await feed(page).evaluate((list) => list.scrollBy(0, 500));
  await expect(publishing).not.toBeInViewport();
  // Leaves the list 400 pixels from its top, so the button must return because of the direction,
  // not because the top is reached.
  await feed(page).evaluate((list) => list.scrollBy(0, -100));
  await expect(publishing).toBeInViewport();
});

test("opens a post wherever its words are tapped", async ({ page }) => {
  await openCircle(page);
  const card = feed(page).getByRole("article").first();
  for (const words of [card.getByRole("heading"), card.getByRole("paragraph").first()]) {
    // Measured in each round, since the card may sit elsewhere after coming back. The tap lands 20
    // pixels right of and 10 below the corner of the words.
    const { x, y } = (await words.boundingBox())!;
    // `tapLikeAPerson` blocks early taps with an element that may stay longer than `settle` waits.
    await expect(page.locator("[data-tap-guard]")).toHaveCount(0);
    await page.touchscreen.tap(x + 20, y + 10);
    await expect(page).toHaveURL(/circle\/post/);
    await settle(page);
    await page.goBack();
    await settle(page);
  }
});

test("keeps a video's last frame visible on a closing page and on the card below", async ({
  page,
}) => {
  await openCircle(page);
  const card = feed(page).locator("article:has(video)");
  await scrollTo(feed(page), card);
  await card.getByRole("button", { name: "播放视频" }).click();
  await settle(page);
  const playing = inReach(page.locator("main article video"));
  // Waits until playback has moved on, so that there is a last frame to keep.
  await expect
    .poll(() => playing.evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0);

  // Slows the animation down, so that the closing page can be examined.
  const session = await page.context().newCDPSession(page);
  await session.send("Animation.enable");
  // At this rate, an animation of 300 milliseconds takes 15 seconds.
  await session.send("Animation.setPlaybackRate", { playbackRate: 0.02 });
  await page.goBack();
  const leaving = page.locator("[data-phase=leaving]");
  await expect(leaving.locator("canvas")).toBeVisible();
  await expect(card.locator("canvas")).toBeVisible();
  // Counted at once, since a check that waits could pass just because the page has gone.
  expect(await leaving.locator("canvas").count()).toBe(1);
  expect(await leaving.locator("video[src]").count()).toBe(0);
});

test("hides only the picture on the card that a finger is dragging away", async ({ page }) => {
  await openCircle(page);
  // Asks for a card whose third child is a picture button, so that there is a second picture to
  // swipe to.
  const card = feed(page).locator("article:has(button[data-square=true]:nth-child(3))").first();
  await scrollTo(feed(page), card);
  const pictures = card.locator("button[data-square=true] img");
  await pictures.first().click();
  await settle(page);
  const session = await page.context().newCDPSession(page);
  // Sends raw touches, because the finger has to stay down during the checks at the end. A
  // touchEnd is sent with no points.
  const touch = (
    type: "touchStart" | "touchMove" | "touchEnd",
    ...touchPoints: { x: number; y: number }[]
  ) => session.send("Input.dispatchTouchEvent", { type, touchPoints });
  await touch("touchStart", { x: 300, y: 400 });
  for (const x of [260, 200, 120]) await touch("touchMove", { x, y: 400 });
  await touch("touchEnd");
  // The swipe from 300 to 120 must have moved the viewer to the second picture before the next
  // touch begins.
  await expect(page.getByText(/^2\/\d+$/)).toBeVisible();
  await comeToRest(page);

  // No touchEnd follows: the checks look at the card in the middle of the drag. The second picture
  // is the one under the finger, so the first, though it was the one opened, must be visible
  // again.
  await touch("touchStart", { x: 195, y: 300 });
  for (const y of [320, 360, 400]) await touch("touchMove", { x: 195, y });
  await expect(pictures.nth(1)).toHaveCSS("visibility", "hidden");
  await expect(pictures.first()).toHaveCSS("visibility", "visible");
});
