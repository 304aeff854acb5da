/*
 * Drives the video feed as a newcomer would, mostly from the first suitable card on the start
 * page. The helpers ask the page anew at each call: `shown` finds the article in reach that holds
 * a video, and `playing` reads the state of the video elements themselves. `playingVideo` waits
 * until exactly one plays, so it serves both as a check and as the step that lets the feed get
 * ready before the next gesture. Comparing its address, or the article's label, before and after a
 * gesture tells whether the feed has moved on.
 */
import { expect, type Locator, type Page, test } from "@playwright/test";
import {
  button,
  comeToRest,
  drag,
  inReach,
  openAsNewcomer,
  press,
  settle,
  showWideFilms,
} from "./person";

test.beforeEach(async ({ page }) => {
  // Replaces two sample videos by another, since one is damaged and one is converted while it plays.
  await page.route("**/films/{broken,old-phone}.mp4", (route) =>
    route.continue({ url: new URL("cake.mp4", route.request().url()).href }),
  );
  // Comes after the route, which only affects requests made once it is set.
  await openAsNewcomer(page);
});

/**
 * Leaves out the damaged and the converted sample, which the route above doesn't replace in Firefox, the films
 * with a playlist, which `showWideFilms` can't replace, and those of 周一鸣, as whom other tests publish.
 */
const firstVideo = (page: Page) =>
  page
    .locator("article[data-video=true]")
    .filter({
      hasNotText: /行车记录仪摔过|旧手机开机了|江上的一个早晨|《渡口》(楔子|第[12]集)|周一鸣/,
    })
    .first();
const openFirstVideo = (page: Page) => firstVideo(page).locator("button").first().click();

/**
 * The heights fall from 620 to 320, so the finger moves up and brings the next video. Rising
 * heights, as in the tests that pull down, do the reverse.
 */
const swipe = (page: Page) => drag(page, 620, 560, 480, 400, 320);

const shown = (page: Page) => inReach(page.locator("article:has(video)"));

/**
 * `paused` turns false as soon as playing is asked for, even if nothing has loaded, so the
 * position must have left 0 too.
 */
const playing = (page: Page) =>
  page.evaluate(() =>
    [...document.querySelectorAll("video")]
      .filter((video) => !video.paused && video.currentTime > 0)
      .map(({ currentSrc, currentTime }) => ({ url: currentSrc, position: currentTime })),
  );

/**
 * Two videos at once fail here just as none does, since the count must become exactly 1.
 */
async function playingVideo(page: Page) {
  await expect.poll(async () => (await playing(page)).length).toBe(1);
  return (await playing(page))[0]!;
}

test("plays one video at a time, with few players for many videos", async ({ page }) => {
  await openFirstVideo(page);
  const titles = new Set<string | null>();
  for (let count = 0; count < 12; count++) {
    await playingVideo(page);
    titles.add(await shown(page).getAttribute("aria-label"));
    await swipe(page);
    await comeToRest(page);
  }
  // A swipe that led nowhere or back would add a label the set already holds, and leave fewer than
  // 12.
  expect(titles.size).toBe(12);
  // The feed must reuse or remove its video elements: 12 videos were shown, but at most 4 elements
  // may exist.
  expect(await page.locator("video").count()).toBeLessThanOrEqual(4);
});

test("names each video to somebody who turns to it by key", async ({ page }) => {
  await openFirstVideo(page);
  await settle(page);
  const first = await shown(page).getAttribute("aria-label");
  await expect(shown(page)).toBeFocused();
  // The keys follow each other without a wait, so one may arrive while the feed still moves. Three
  // steps on and one back must not end at the first video.
  for (const key of ["ArrowDown", "ArrowDown", "ArrowDown", "PageUp"])
    await page.keyboard.press(key);
  await expect(shown(page)).not.toHaveAccessibleName(first!);
  await expect(shown(page)).toBeFocused();
});

test(
  "stops under another page, and goes on where it was",
  { tag: "@firefox" },
  async ({ page }) => {
    await openFirstVideo(page);
    const before = await playingVideo(page);
    await button(page, "搜索").last().click();
    await expect.poll(() => playing(page)).toEqual([]);
    await page.goBack();
    const after = await playingVideo(page);
    expect(after.url).toBe(before.url);
    // The same address with a smaller position would mean that the video had started over.
    expect(after.position).toBeGreaterThanOrEqual(before.position);
  },
);

test("stays silent below its author's page after a reload, and goes on with another's video if they are blocked there", async ({
  page,
}) => {
  await openFirstVideo(page);
  await playingVideo(page);
  const author = shown(page).locator("button strong").first();
  const name = await author.textContent();
  await author.click();
  await settle(page);
  // Set up before the reload, since the answer could otherwise come before anyone listens.
  const others = page.waitForResponse("**/newPost/info/list");
  await page.reload();
  await others;
  // Silence can't be awaited, so the video below gets a second after the list's arrival in which
  // it could wrongly start.
  await page.waitForTimeout(1000);
  expect(await playing(page)).toEqual([]);

  await button(page, "更多").click();
  await button(page, "拉黑").click();
  await button(page, "确认").click();
  await playingVideo(page);
  // `author` is looked up again here, so it names whoever made the video now on show, while `name`
  // keeps the earlier text.
  await expect(author).not.toHaveText(name!);
});

test("loads a video without a tap after it failed at first", async ({ page }) => {
  // Matches uploaded videos too, since the first may be one that another test has published.
  const isVideo = /\/media\/.*\.(mp4|m3u8|webm)/;
  await page.route(isVideo, (route) => route.abort());
  await openFirstVideo(page);
  // Gives the requests time to fail. Nothing is tapped after this, so the page itself must try
  // again once the route is gone.
  await page.waitForTimeout(1000);
  expect(await playing(page)).toEqual([]);
  await page.unroute(isVideo);
  await playingVideo(page);
});

test("doesn't go on to the next video while a finger is seeking", async ({ page }) => {
  await openFirstVideo(page);
  await playingVideo(page);
  const slider = shown(page).getByRole("slider");
  // Waits for the video's length.
  await expect(slider).not.toHaveAttribute("max", "0");
  const bar = (await slider.boundingBox())!;
  const y = bar.y + bar.height / 2;
  // The finger stays down until `lift` is called, so what follows happens in the middle of
  // seeking.
  const lift = await press(page, [
    // Starts just below the text, which must not take the touch.
    { x: 60, y },
    { x: 200, y },
    { x: 40, y },
  ]);
  // The video may have changed before the press.
  const title = await shown(page).getAttribute("aria-label");
  const video = shown(page).locator("video");
  // Leaves one second to play, less than the 2.5 seconds waited below, so a feed that ignored the
  // finger would have moved on by then.
  const nearEnd = await video.evaluate((element: HTMLVideoElement) => {
    element.currentTime = element.duration - 1;
    return element.currentTime;
  });
  await page.waitForTimeout(2500);
  await lift();
  // Lifting the finger near the left end must take the video there. With a length of 60 seconds,
  // `nearEnd` is 59, and the position must be below it.
  expect((await playingVideo(page)).position).toBeLessThan(nearEnd);
  await expect(shown(page)).toHaveAttribute("aria-label", title!);

  // Keys seek too, in steps of five seconds.
  await video.evaluate((element: HTMLVideoElement) => {
    element.pause();
    element.currentTime = 0;
  });
  // The controls must have caught up with the pause and the zero first, or the key could step from
  // an older position and miss 5.
  await expect(button(page, "播放")).toBeVisible();
  await expect(slider).toHaveValue("0");
  await slider.press("ArrowRight");
  await expect
    .poll(() => video.evaluate((element: HTMLVideoElement) => element.currentTime))
    .toBe(5);

  // A headset can start the video as well.
  await video.evaluate((element: HTMLVideoElement) => element.play());
  await expect(button(page, "暂停")).toBeVisible();
});

test("asks for newer videos when the first is pulled down, and plays on", async ({ page }) => {
  await openFirstVideo(page);
  const { url } = await playingVideo(page);
  // Waits for the request from before the drag, as it may go out while the finger still moves.
  const request = page.waitForRequest(/info\/list/);
  await drag(page, 250, 320, 400, 480);
  await request;
  expect((await playingVideo(page)).url).toBe(url);
});

test("loads a single video anew when it is pulled down, and plays on", async ({ page }) => {
  await page.goto("/drama?postId=sample-111");
  const { url } = await playingVideo(page);
  const likes = shown(page).getByRole("button", { name: /^赞/ });
  // Set only once the video plays, so the 701 can't stem from the first load and must come with
  // the answer to the pull.
  await page.route("**/newPost/info", async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    json.data.like_count = 701;
    await route.fulfill({ response, json });
  });
  await drag(page, 250, 320, 400, 480);
  await expect(likes).toHaveText("701");
  expect((await playingVideo(page)).url).toBe(url);
});

test("goes on with somebody else's video when its author is blocked", async ({ page }) => {
  await openFirstVideo(page);
  await playingVideo(page);
  const author = shown(page).locator("button strong").first();
  const name = await author.textContent();
  await shown(page).getByRole("button", { name: "分享" }).tap();
  await button(page, "拉黑").tap();
  await button(page, "确定").tap();
  // The dialogs must be gone before the feed underneath is judged.
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await expect(author).not.toHaveText(name!);
  await playingVideo(page);
});

test("comes back to the video on show after a reload, with others to follow", async ({ page }) => {
  await openFirstVideo(page);
  await playingVideo(page);
  await swipe(page);
  await comeToRest(page);
  await playingVideo(page);
  const title = await shown(page).getAttribute("aria-label");
  await page.reload();
  await expect(shown(page)).toHaveAttribute("aria-label", title!);
  await playingVideo(page);
  await swipe(page);
  // Without others to follow, the restored video would be the only one and the swipe would leave
  // its label unchanged.
  await expect(shown(page)).not.toHaveAttribute("aria-label", title!);
});

test("leads to the author of the video on show, also after a reload on the way from another's page", async ({
  page,
}) => {
  await page.goto("/other-person-home?userId=10000000-0000-4000-8000-000000000007");
  await inReach(page.locator("article[data-video=true] button")).first().click();
  const author = shown(page).locator("button strong").first();
  await playingVideo(page);
  const first = await author.textContent();
  await page.reload();
  await playingVideo(page);
  // The feed was entered from one person's page, so several of their videos may come first.
  // Swiping on until the name differs makes sure that the link below leads to another author, not
  // to the one in the address opened at the start.
  while ((await author.textContent()) === first) {
    await swipe(page);
    await comeToRest(page);
  }
  const name = await author.textContent();
  await author.click();
  await expect(inReach(page.getByRole("heading", { name: name! }))).toBeVisible();
});

test("loads further videos on a swipe after the first request for them failed", async ({
  page,
}) => {
  const list = "**/newPost/info/list";
  // Blocks the list before the feed opens, so that the first request for more videos is the one to
  // fail.
  await page.route(list, (route) => route.abort());
  await openFirstVideo(page);
  await playingVideo(page);
  const title = await shown(page).getAttribute("aria-label");
  await page.unroute(list);
  // Listens once the block is lifted and before the swipe that should cause the new request.
  const answer = page.waitForResponse(list);
  await swipe(page);
  await answer;
  // The feed may take a moment to add the videos of the answer.
  await expect(async () => {
    // Swipes again in each round, since a swipe made before the new videos were added had nothing
    // to turn to.
    await swipe(page);
    await expect(shown(page)).not.toHaveAttribute("aria-label", title!, { timeout: 1000 });
  }).toPass();
});

test("can switch the sound on again after it was switched off in fullscreen", async ({ page }) => {
  const keyword = "工作到一半，横过来看一会儿水";
  // Asks the search for the video's id, which `/drama` needs in its address.
  const found = await page.request.post("/api/v1/newPost/search/list/new", {
    data: { keyword, page: 1, page_size: 1 },
  });
  await page.goto(`/drama?postId=${(await found.json()).data.items[0].post_id}`);
  await playingVideo(page);
  // Reads the element instead of the button's label, so a button that changes without the sound
  // doesn't pass.
  const isMuted = () =>
    page
      .locator("video")
      .first()
      .evaluate((video) => (video as HTMLVideoElement).muted);

  await button(page, "查看全屏").tap();
  await button(page, "音量").tap();
  await button(page, "音量开关").tap();
  await expect.poll(isMuted).toBe(true);
  // Leaves fullscreen with the sound still off, which is the state the feed's own button must be
  // able to end.
  await page.goBack();
  await button(page, "打开声音").tap();
  await expect.poll(isMuted).toBe(false);
});

test("goes on to the next video in fullscreen too", async ({ page }) => {
  await showWideFilms(page);
  await openFirstVideo(page);
  const { url } = await playingVideo(page);
  await button(page, "查看全屏").tap();
  // Looked up anew at each use, so the checks below see whichever video is last in reach by then.
  const video = inReach(page.locator("video")).last();
  // Leaves 0.3 seconds, so the video ends by itself almost at once.
  await video.evaluate(
    (element: HTMLVideoElement) => (element.currentTime = element.duration - 0.3),
  );
  await expect(video).not.toHaveJSProperty("currentSrc", url);
  await expect(video).toHaveJSProperty("paused", false);
  await page.goBack();
  // The feed behind must have moved along, or leaving fullscreen would bring back the video that
  // has ended.
  await expect(shown(page).locator("video")).not.toHaveJSProperty("currentSrc", url);
});

test("closes only the keyboard when the video is tapped during a comment", async ({ page }) => {
  await openFirstVideo(page);
  await button(page, "发条友善的评论~").tap();
  const comments = page.getByRole("dialog", { name: "评论" });
  await comments.getByRole("textbox").fill("好看");
  // A point near the top, above the comments. The first tap there only takes the focus from the
  // field, and the second closes the dialog.
  await page.touchscreen.tap(195, 100);
  await expect(comments.getByRole("textbox")).not.toBeFocused();
  // Lets the layout come to rest without the keyboard, so a dialog that was about to close would
  // be gone before the next check.
  await settle(page);
  await expect(comments).toBeVisible();
  await page.touchscreen.tap(195, 100);
  await expect(comments).toHaveCount(0);
});

test("reacts to the first tap after a quick drag", async ({ page }) => {
  await openFirstVideo(page);
  await playingVideo(page);
  const openComments = async () => {
    await shown(page).getByRole("button", { name: /^评论/ }).tap();
    await expect(page.getByRole("dialog", { name: "评论" })).toBeVisible();
    await settle(page);
  };

  const bar = (await shown(page).getByRole("slider").boundingBox())!;
  const y = bar.y + bar.height / 2;
  // Four points along the bar and an immediate release make a quick drag. The tap that follows
  // must not be swallowed as part of it.
  const seek = await press(
    page,
    [60, 120, 180, 240].map((x) => ({ x, y })),
  );
  await seek();
  await openComments();
  // Drags the comments away, so that the tap after a second kind of drag is tried as well.
  await drag(page, 230, 280, 380, 480);
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await openComments();
});

test("enlarges a video while a finger drags its comments away", async ({ page }) => {
  await openFirstVideo(page);
  await playingVideo(page);
  await shown(page).getByRole("button", { name: /^评论/ }).tap();
  await settle(page);
  await comeToRest(page);
  // `end` is the video's lower edge and `gap` the distance from there to the comments. A video at
  // 0 with a height of 300 and comments at 310 give an `end` of 300 and a `gap` of 10.
  const measure = async () => {
    const video = (await page.locator("video").first().boundingBox())!;
    const comments = (await page.getByRole("dialog").boundingBox())!;
    const end = video.y + video.height;
    return { gap: comments.y - end, end };
  };
  const { end } = await measure();
  const lift = await press(
    page,
    [230, 280, 380, 480].map((y) => ({ x: 195, y })),
  );
  // The finger has gone down by 250 pixels and still rests on the screen, so the video must grow
  // during the drag and not just after it.
  await expect.poll(async () => (await measure()).end).toBeGreaterThan(end + 60);
  // Allows an overlap of less than a pixel, as the measured edges can be fractions.
  expect((await measure()).gap).toBeGreaterThan(-1);
  await lift();
  await expect(page.getByRole("dialog")).toHaveCount(0);
});

test("shows no sliding animations to somebody who prefers reduced motion", async ({ page }) => {
  await page.emulateMedia({ reducedMotion: "reduce" });
  const session = await page.context().newCDPSession(page);
  // Returns the keyframes that move or scale something, from CSS animations longer than 20 ms. A
  // fade of 200 ms has only opacity in its frames and passes, while one that also sets `translate`
  // is reported. Very short ones pass too, since nobody sees them slide.
  const slides = () =>
    page.evaluate(() =>
      document
        .getAnimations()
        // Leaves out the progress line, which a script animates.
        .filter((each) => each instanceof CSSTransition || each instanceof CSSAnimation)
        .filter(({ effect }) => Number(effect!.getComputedTiming().duration) > 20)
        .flatMap(({ effect }) => (effect as KeyframeEffect).getKeyframes())
        .filter((frame) => frame.transform ?? frame.translate ?? frame.scale),
    );
  await openFirstVideo(page);
  await playingVideo(page);
  // Slows all animations down, so that none ends before it is examined.
  await session.send("Animation.enable");
  // An animation of 300 ms now lasts six seconds, but the duration that `slides` reads stays 300,
  // so its limit of 20 still holds.
  await session.send("Animation.setPlaybackRate", { playbackRate: 0.05 });
  await swipe(page);
  expect(await slides()).toEqual([]);
  await shown(page).getByRole("button", { name: /^评论/ }).tap();
  await expect(page.getByRole("dialog")).toBeVisible();
  expect(await slides()).toEqual([]);
});

test("doesn't go on to the next video while the share sheet is open", async ({ page }) => {
  await openFirstVideo(page);
  const { url } = await playingVideo(page);
  await shown(page).getByRole("button", { name: "分享" }).tap();
  await expect(page.getByRole("dialog")).toBeVisible();
  await page
    .locator("video")
    .first()
    .evaluate((video: HTMLVideoElement) => (video.currentTime = video.duration - 0.3));
  // Five times what is left to play, so the video surely reaches its end while the sheet is open.
  await page.waitForTimeout(1500);
  expect((await playingVideo(page)).url).toBe(url);
});

test("shows covers and a message without a network, and plays on when the network is back", async ({
  page,
}) => {
  // A set, so that a cover requested twice counts once.
  const covers = new Set<string>();
  page.on("requestfinished", (request) => {
    if (/films\/.*\.webp/.test(request.url())) covers.add(request.url());
  });
  await openFirstVideo(page);
  await playingVideo(page);
  // Covers of videos further on must have arrived before the network goes, or there would be none
  // to show.
  await expect.poll(() => covers.size).toBeGreaterThan(5);
  await page.context().setOffline(true);
  const words = page.getByText("网络不可用，恢复后自动播放");
  const cover = inReach(page.locator("article")).filter({ has: words }).locator("img").first();
  // Videos loaded in advance may still play offline, so it swipes on until one shows the message,
  // and with it a cover.
  await expect(async () => {
    await swipe(page);
    await expect(cover).toHaveJSProperty("complete", true, { timeout: 3000 });
  }).toPass();
  // `complete` is also true for an image that failed to load, but only one with a picture has a
  // width.
  expect(await cover.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);
  await page.context().setOffline(false);
  await playingVideo(page);
  await expect(words).toHaveCount(0);
});

const heartIn = (place: Locator) => place.getByRole("button", { name: /^赞/ });

/** Waits for the server's answer, since a reload would cancel the request. */
async function flip(heart: Locator): Promise<void> {
  // The wait comes first in the list and so begins before the tap.
  await Promise.all([heart.page().waitForResponse("**/posts/interactions"), heart.tap()]);
}

test("shows a like on the card and in the video feed, also after a reload", async ({ page }) => {
  const card = firstVideo(page);
  await flip(heartIn(card));
  await page.reload();
  await expect(heartIn(card)).toHaveAttribute("aria-pressed", "true");

  await openFirstVideo(page);
  // The card's like has turned the heart on, so this second flip takes it back, and `false` is the
  // new state rather than an untouched one.
  await flip(heartIn(shown(page)));
  await expect(heartIn(shown(page))).toHaveAttribute("aria-pressed", "false");
  await page.reload();
  await expect(heartIn(shown(page))).toHaveAttribute("aria-pressed", "false");
  // The card was last seen with its heart on, so it must have learned of the change made in the
  // feed.
  await page.goBack();
  await expect(heartIn(card)).toHaveAttribute("aria-pressed", "false");
});
