/*
 * Checks how the app moves between its pages, tabs and sheets: addresses and history, swipes and
 * taps, and what is on the screen in the middle of a movement. Many tests first wait with
 * `settle`, so that an earlier movement can't disturb the next step. Others slow the animations
 * through Chromium's debugging protocol or hold back a script file, to look at a state that would
 * otherwise pass too quickly. One test reads the error log from the browser's database.
 */
import { expect, type Page, type Route, test } from "@playwright/test";
import { REPORT_BANNER, REPORT_END } from "../src/services/errorLog";
import {
  button,
  comeToRest,
  newPhone,
  openApp,
  openAsNewcomer,
  press,
  settle,
  signInBySms,
} from "./person";

test("opens an address over the home page, and finds it again after a reload", async ({ page }) => {
  await openApp(page);
  await page.goto("/setting/theme");
  const theme = page.getByRole("heading", { name: "主题" });
  // A screen reader reads out the focused heading, which names the page.
  await expect(theme).toBeFocused();
  await page.reload();
  await expect(theme).toBeVisible();
  // The address was opened directly, yet the way back must lead to the home page, and the
  // browser's forward step must return to this page.
  await button(page, "返回").click();
  await expect(page.getByRole("heading", { name: "首页" })).toBeVisible();
  await page.goForward();
  await expect(theme).toBeVisible();
});

test("moves no page that the browser has moved itself, as Safari does under a finger", async ({
  page,
}) => {
  await openApp(page);
  // Opens the search page, goes back, and counts the pages that are leaving one frame after the
  // history has changed.
  const movingAfterBack = async () => {
    await button(page, "搜索").click();
    await settle(page);
    return page.evaluate(async () => {
      history.back();
      // Listening after `history.back()` is early enough, because the browser carries out the step
      // later and not within the call.
      await new Promise((resolve) => addEventListener("popstate", resolve, { once: true }));
      await new Promise(requestAnimationFrame);
      return document.querySelectorAll("[data-phase=leaving]").length;
    });
  };
  expect(await movingAfterBack()).toBe(1);
  // Makes every later `popstate` event claim that the browser has already shown the movement. The
  // ordinary case has to be measured first, since the change lasts as long as the document.
  await page.evaluate(() =>
    Object.defineProperty(PopStateEvent.prototype, "hasUAVisualTransition", { value: true }),
  );
  expect(await movingAfterBack()).toBe(0);
});

test("offers the way back while a page's code is still loading", async ({ page }) => {
  await openApp(page);
  // A handler that neither answers nor continues leaves the request pending, so the code of this
  // page never arrives.
  await page.route(/\/assets\/AboutPage/, () => {});
  await page.goto("/setting");
  await button(page, "关于").click();
  await settle(page);
  await expect(page).toHaveURL("/about");
  await button(page, "返回").click();
  await settle(page);
  await expect(page).toHaveURL("/setting");
});

/** Stops the movements that `act` begins in their middle. */
async function stopMidway(page: Page, act: () => Promise<unknown>): Promise<void> {
  // The debugging protocol works in Chromium only. The session isn't closed here, and the slow
  // rate stays in force after the function returns.
  const session = await page.context().newCDPSession(page);
  await session.send("Animation.enable");
  // Set before `act`, so that the movement begins slowly. At 0.001, one second on the clock moves
  // an animation by one millisecond.
  await session.send("Animation.setPlaybackRate", { playbackRate: 0.001 });
  await act();
  // The movement may begin some time after the tap, and there is nothing to set until it does.
  await page.waitForFunction(() => document.getAnimations().length > 0);
  await page.evaluate(() => {
    // Puts all animations at the same moment, 100 ms from their start, whatever time has passed
    // for each of them.
    for (const animation of document.getAnimations()) animation.currentTime = 100;
  });
}

test("slides from tab to tab without passing those between them", async ({ page }) => {
  await openApp(page);
  const feed = (name: string) => page.getByRole("feed", { name });
  // Shows `旅行` once before the movement, so the check below concerns a feed that has already been
  // on the screen.
  for (const name of ["旅行", "推荐"]) {
    await button(page, name).click();
    await expect(feed(name)).toBeInViewport({ ratio: 0.9 });
  }
  await stopMidway(page, () => button(page, "美食").click());
  await expect(feed("推荐")).toBeInViewport();
  await expect(feed("美食")).toBeInViewport();
  await expect(feed("旅行")).not.toBeInViewport();

  // A change of the layout must not make the browser scroll along with the moving pages.
  const place = () =>
    feed("美食").evaluate((list) => Math.round(list.getBoundingClientRect().left));
  const former = await place();
  await page.setViewportSize({ width: 390, height: 700 });
  // Gives an unwanted scroll the time to happen. The animation itself advances by only about 0.3
  // ms meanwhile, so it can't explain a shift.
  await page.waitForTimeout(300);
  // A precision of -1 allows a difference of less than 5 pixels: 120 and 124 would pass, 120 and
  // 126 would not.
  expect(await place()).toBeCloseTo(former, -1);
});

test("keeps the chosen topic in sight when the phone is turned", async ({ page }) => {
  await openApp(page);
  const topic = page.getByRole("navigation", { name: "话题" }).getByRole("button").last();
  // The topic is chosen on a wide screen. On the narrow one the last topic of the row can end up
  // outside unless the row is scrolled again.
  await page.setViewportSize({ width: 844, height: 390 });
  await topic.click();
  await expect(topic).toHaveAttribute("aria-current", "true");
  await page.setViewportSize({ width: 390, height: 844 });
  await expect(topic).toBeInViewport({ ratio: 1 });
});

test("shows each tab after another page has covered them for a while", async ({ page }) => {
  await openApp(page);
  const open = async (name: string) => {
    await button(page, name).click();
    await expect(page.getByRole("feed", { name })).toBeInViewport({ ratio: 0.9 });
    await comeToRest(page);
  };
  await open("美食");
  await button(page, "搜索").click();
  await settle(page);
  // Stands for a wait of some 20 s, after which Chromium collects the garbage by itself.
  await page.requestGC();
  await button(page, "返回").click();
  await settle(page);
  await open("推荐");
});

test("brings a tab to its place though a swipe still moves the tabs after the tap", async ({
  page,
}) => {
  await openApp(page);
  await button(page, "美食").click();
  const feed = page.getByRole("feed", { name: "美食" });
  await expect(feed).toBeInViewport({ ratio: 1 });
  // Stands for the end of a swipe, which Chromium doesn't always stop when a tap opens another tab.
  await feed.evaluate((list) => {
    const strip = list.closest<HTMLElement>("[class*=strip]")!;
    // With snapping on, the browser could pull the strip back by itself, and the check would say
    // nothing about the app.
    strip.style.scrollSnapType = "none";
    strip.scrollBy(-100, 0);
  });
  await expect(feed).toBeInViewport({ ratio: 1 });
});

test("turns the tabs of a long page by swipes, which never leave the page", async ({ page }) => {
  await openAsNewcomer(page);
  await page.goto("/director/script-creation");
  const swipe = async (...places: number[]) => {
    // `press` takes the places in order and returns the function that lifts the finger, which ends
    // the swipe.
    const lift = await press(
      page,
      places.map((x) => ({ x, y: 400 })),
    );
    await lift();
  };
  await expect(button(page, "对话")).toHaveAttribute("aria-current", "true");
  // Falling values move the finger to the left, which brings the next tab; rising values bring the
  // former one.
  await swipe(340, 280, 200, 120, 40);
  await expect(button(page, "剧本")).toHaveAttribute("aria-current", "true");
  await swipe(40, 120, 200, 280, 340);
  await expect(button(page, "对话")).toHaveAttribute("aria-current", "true");
  // The first tab is open already, so there is no tab left to turn to. The swipe must not act as a
  // way back.
  await swipe(40, 120, 200, 280, 340);
  await settle(page);
  await expect(page).toHaveURL("/director/script-creation");
});

test("takes each tap while the pages below are still loading", async ({ page }) => {
  await openApp(page);
  await page.goto("/setting");
  await button(page, /^主题颜色/).click();
  await settle(page);
  // The promise gives the route of the first matching request, which stays pending until it is
  // continued below. The route is set before the reload, since that is when the file is asked for.
  const held = new Promise<Route>((hold) => void page.route("**/assets/SettingPage*.js", hold));
  await page.reload();
  await settle(page);
  // The handle refers to the array in the page, so `jsonValue` later also reads what the observer
  // has added in the meantime.
  const guards = await page.evaluateHandle(() => {
    const html = document.documentElement;
    const seen: unknown[] = [];
    const watcher = new MutationObserver(() => seen.push(html.dataset.tapGuard));
    watcher.observe(html, { attributeFilter: ["data-tap-guard"] });
    return seen;
  });
  await (await held).continue();
  // The page below is there once this heading is attached. Only then is the list of guard values
  // complete enough to judge.
  await expect(page.locator("[data-covered=true] h1", { hasText: "设置" })).toBeAttached();
  expect(await guards.jsonValue()).not.toContain("any");
});

test("leads an unknown address home with a word about it", async ({ page }) => {
  await openApp(page);
  await page.goto("/no/such/page");
  await expect(page.getByRole("status")).toContainText("页面未找到，已自动返回首页");
  await expect(page.getByRole("heading", { name: "首页" })).toBeVisible();
  await expect(page).toHaveURL("/");
});

async function openCreateSheet(page: Page) {
  await openApp(page);
  await button(page, "创作").click();
  // The person is signed out, so the tap leads to the sign-in first, and the sheet follows without
  // a second tap.
  await signInBySms(page, newPhone());
  const sheet = page.getByRole("dialog", { name: "开始创作" });
  await expect(sheet).toBeVisible();
  await settle(page);
  return sheet;
}

test("offers the ways to create, and closes before it goes on", async ({ page }) => {
  const sheet = await openCreateSheet(page);
  await sheet.getByText("模板中心").click();
  await expect(page.getByRole("heading", { name: "模板中心" })).toBeVisible();
  await settle(page);
  await page.goBack();
  // Going back must lead to the page below, not to the sheet in which the choice was made.
  await expect(sheet).toHaveCount(0);
  // The second tap must not choose anything from the sheet that the first tap has opened.
  await button(page, "创作").dblclick();
  await settle(page);
  await expect(sheet).toBeVisible();
  await expect(page).toHaveURL("/");
});

test("brings a page in above the sheet in which it was chosen", async ({ page }) => {
  const sheet = await openCreateSheet(page);
  await stopMidway(page, () => sheet.getByText("模板中心").click());
  // `elementFromPoint` gives the topmost element at that place, so the phase of its page tells
  // which layer lies above the other.
  const phase = await page.evaluate(
    () => document.elementFromPoint(380, 800)?.closest<HTMLElement>("[data-phase]")?.dataset.phase,
  );
  expect(phase).toBe("arriving");
});

test("takes no second tap on what a closed page has only just uncovered", async ({ page }) => {
  await openApp(page);
  await page.goto("/setting/theme");
  await settle(page);
  // Slows the closing page down, so that it is gone only long after the tap that closed it.
  const session = await page.context().newCDPSession(page);
  await session.send("Animation.enable");
  // At a tenth of the speed, a movement of 300 ms would take 3 seconds.
  await session.send("Animation.setPlaybackRate", { playbackRate: 0.1 });
  // Not awaited yet, because it ends only when the page is removed, and the tap that causes this
  // comes afterwards.
  const guard = page.evaluate(
    () =>
      new Promise((tell) => {
        const changes = new MutationObserver((records) => {
          // Removed nodes can also be texts, which have no `dataset`; hence the optional access
          // below.
          const gone = records.flatMap(({ removedNodes }) => [...removedNodes] as HTMLElement[]);
          // The guard is read in the observer's callback, right after the removal, before a later
          // step can change it.
          if (gone.some(({ dataset }) => dataset?.phase === "leaving"))
            tell(document.documentElement.dataset.tapGuard);
        });
        changes.observe(document, { childList: true, subtree: true });
      }),
  );
  await button(page, "返回").click();
  expect(await guard).toBe("any");
});

test("writes an error that nobody caught into the log, once", async ({ page }) => {
  await openApp(page);
  await page.evaluate(() => {
    // Two separate errors with the same message, neither of them caught. The log must hold a
    // single report.
    for (let time = 0; time < 2; time++) void Promise.reject(new Error("白屏"));
  });

  const readLog = () =>
    page.evaluate(async () => {
      // Opening the database before the app has created it would create an empty one.
      if (!(await indexedDB.databases()).some(({ name }) => name === "files")) return "";
      const opening = indexedDB.open("files");
      await new Promise((resolve) => (opening.onsuccess = resolve));
      const log = opening.result
        .transaction("files")
        .objectStore("files")
        .get("documents/.zelk_logs");
      await new Promise((resolve) => (log.onsuccess = resolve));
      return (log.result.content as Blob).text();
    });
  // The log is written some time after the errors, so reading and checking are repeated together.
  // A missing entry makes the read throw, which also leads to another try.
  await expect(async () => {
    const log = await readLog();
    expect(log.startsWith(`${REPORT_BANNER}\nCrash occurred on 20`)).toBe(true);
    // Splitting at the end mark gives two parts when it occurs once; a second report would give
    // three.
    expect(log.split(REPORT_END)).toHaveLength(2);
    expect(log).toContain("Error: 白屏");
  }).toPass();
});

test("lets the create sheet be dragged away, without pressing what lies under the finger", async ({
  page,
}) => {
  const sheet = await openCreateSheet(page);
  const tile = await sheet.getByText("创作工具").boundingBox();
  // `boundingBox` gives null for an element that isn't visible.
  if (!tile) throw new Error("The sheet isn't there");
  await page.mouse.move(tile.x, tile.y);
  await page.mouse.down();
  // Eight steps of 15 pixels each, so the app sees a drag and not a single jump.
  await page.mouse.move(tile.x, tile.y + 120, { steps: 8 });
  await page.mouse.up();
  await expect(sheet).toHaveCount(0);
  // Had the release counted as a tap on the tile, the address would have changed.
  await expect(page).toHaveURL("/");
});
