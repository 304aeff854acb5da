import {
  type APIRequestContext,
  type Browser,
  type BrowserContext,
  expect,
  type Locator,
  type Page,
} from "@playwright/test";
import { beginSettled, rememberSettled } from "./settledState";

export function newPhone(): string {
  return `139${String(Math.floor(Math.random() * 1e8)).padStart(8, "0")}`;
}

/** Leaves out inert elements, which may still be visible on a closing or covered page. */
export function inReach(found: Locator): Locator {
  return found.and(found.page().locator(":not([inert], [inert] *)"));
}

export function button(page: Page, name: string | RegExp): Locator {
  return inReach(page.getByRole("button", { name, exact: true }));
}

export function field(page: Page, hint: string): Locator {
  return inReach(page.getByPlaceholder(hint));
}

/** Waits until no page is opening or closing, and the browser's history matches the open pages. */
export async function settle(page: Page): Promise<void> {
  await page.waitForFunction(() => {
    const marks: { key: string }[] = history.state?.marks ?? [];
    const remembered = marks.filter(({ key }) => !key.endsWith(" step"));
    const { length } = document.querySelectorAll("[data-covered]");
    return length > 0 && remembered.length === length;
  });
  // Checked last, since `page.goBack()` changes the history before a page begins to close.
  const moving = page.locator("[data-covered]:not([data-phase=shown]), [data-tap-guard=any]");
  await expect(moving).toHaveCount(0);
}

export async function comeToRest(page: Page): Promise<void> {
  await page.waitForFunction(
    () => !document.getAnimations().some((each) => each instanceof CSSTransition),
  );
}

/** Ends the routes while no page is open, since a request that one of them holds may never be answered. */
export async function reloadWithoutRoutes(page: Page): Promise<void> {
  await page.goto("about:blank");
  await page.unrouteAll();
  await page.goBack();
}

export async function openApp(page: Page): Promise<void> {
  await tapLikeAPerson(page);
  const canKeep = page.context().browser()?.browserType().name() === "chromium";
  const isSettled = canKeep && (await beginSettled(page));
  await page.goto("/");
  if (isSettled) await settle(page);
  else await agree(page);
  if (canKeep && !isSettled) await rememberSettled(page);
  // The check-in popup may come again for each user who signs in.
  await dismissCheckIn(page);
}

/**
 * Keeps tests from tapping the same place again too early, which the app may ignore. An invisible element
 * blocks the place meanwhile.
 */
function tapLikeAPerson(page: Page): Promise<unknown> {
  return page.addInitScript(() => {
    const sheet = new CSSStyleSheet();
    // The blocking element appears one frame late, so that a double click by the test itself still reaches
    // the app.
    sheet.replaceSync(`
      [data-tap-guard]::after {
        content: ""; position: fixed; z-index: 1000;
        animation: raise 1ms;
      }
      @keyframes raise { from { visibility: hidden } }
    `);
    document.adoptedStyleSheets = [sheet];
    const { style } = sheet.cssRules[0] as CSSStyleRule;
    style.display = "none";
    let place = "";
    // The app stops clicks that it ignores, so they don't arrive here.
    document.addEventListener(
      "click",
      ({ detail, clientX, clientY, target }) => {
        if (detail === 0) return;
        const box = (target as Element).closest("button")?.getBoundingClientRect();
        const { left = clientX, top = clientY, right = clientX, bottom = clientY } = box ?? {};
        const edges = [
          Math.min(top, clientY - 40),
          innerWidth - Math.max(right, clientX + 40),
          innerHeight - Math.max(bottom, clientY + 40),
          Math.min(left, clientX - 40),
        ];
        place = edges.map((edge) => `${edge}px`).join(" ");
        style.display = "none";
      },
      { capture: true },
    );
    const changes = new MutationObserver(() => {
      if (!place || document.documentElement.dataset.tapGuard !== "any") return;
      style.inset = place;
      style.display = "block";
    });
    changes.observe(document, { subtree: true, attributeFilter: ["data-tap-guard"] });
  });
}

/**
 * Taps on a button that costs points or knowledge value. Waits first, since the app counts a price as seen
 * only after half a second.
 */
export async function pay(opener: Locator): Promise<void> {
  await opener.waitFor();
  await opener.page().waitForTimeout(500);
  await opener.click();
}

/** Closes the check-in popup when a step of the test meets it, unless something covers it. */
export async function dismissCheckIn(page: Page): Promise<void> {
  const reminder = inReach(page.getByRole("dialog", { name: "每日签到" }));
  await page.addLocatorHandler(reminder, () => reminder.getByLabel("关闭").click());
}

export async function agree(page: Page): Promise<void> {
  await button(page, "同意").click();
  await page.getByRole("dialog", { name: "每日签到" }).getByLabel("关闭").click();
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await settle(page);
}

export async function smsCode(request: APIRequestContext, phone: string): Promise<string> {
  const reply = await request.get(`/dev/sms?phone=${phone}`);
  return (await reply.json()).code;
}

export async function signInBySms(page: Page, phone: string): Promise<void> {
  await settle(page);
  await field(page, "请输入手机号").fill(phone);
  await inReach(page.getByRole("checkbox")).check();
  await button(page, "获取验证码").click();
  await expect(page.getByText("验证码已发送，请注意查收")).toBeVisible();
  await field(page, "请输入验证码").fill(await smsCode(page.request, phone));
  await button(page, "登录").click();
  await expect(page).not.toHaveURL("/login");
  await settle(page);
}

export async function signInByPassword(page: Page, phone: string, password: string): Promise<void> {
  await button(page, "密码登录").click();
  await field(page, "请输入手机号").fill(phone);
  await field(page, "请输入登录密码").fill(password);
  await inReach(page.getByRole("checkbox")).check();
  await button(page, "立即登录").click();
}

/** Opens the app as the sample user who has scripts, posts and generated works. */
export async function openAsAuthor(page: Page): Promise<void> {
  await openApp(page);
  await button(page, "我的").click();
  await signInByPassword(page, "13800000001", "nimbo2025");
  await expect(page).toHaveURL("/home");
}

export async function openSampleProduction(page: Page): Promise<void> {
  await openAsAuthor(page);
  await page.goto("/script/list");
  await inReach(page.getByText("雨夜来信")).first().click();
  await button(page, "后期制作").click();
  await expect(page.getByText(/^角色列表/)).toBeVisible();
  await settle(page);
}

/** Found by its title, since other tests change the order of the author's scripts. */
export function sampleScriptCard(page: Page): Locator {
  return inReach(page.getByRole("article")).filter({ hasText: "第三条规矩" });
}

export async function openSampleScript(page: Page): Promise<void> {
  await openAsAuthor(page);
  await page.goto("/script/list");
  await sampleScriptCard(page).getByRole("button", { name: "编辑剧本" }).click();
}

export async function openAsNewcomer(page: Page): Promise<void> {
  await openApp(page);
  await page.goto("/login");
  await signInBySms(page, newPhone());
}

export async function passReview(request: APIRequestContext, post_id: string): Promise<void> {
  const ask = () => request.post("/api/v1/newPost/info", { data: { post_id } });
  await expect.poll(async () => (await ask()).status(), { timeout: 20_000 }).toBe(200);
}

/** Makes one request of this page fail. A fault set on the server could hit the request of another test. */
export async function failOnce(page: Page, path: string, status: number): Promise<void> {
  const json = { success: false, message: "服务暂时不可用，请稍后再试" };
  await page.route(`**${path}`, (route) => route.fulfill({ status, json }), { times: 1 });
}

export const expire = (page: Page, phone: string) =>
  page.request.post("/dev/expire", { data: { phone } });

/** Taps on something that needs a login, unless a request of the app has already opened the login page. */
export async function runIntoLogin(target: Locator): Promise<void> {
  const page = target.page();
  await expect(async () => {
    if (!page.url().endsWith("/login")) await target.click({ timeout: 2000 });
  }).toPass();
  await expect(page).toHaveURL("/login");
}

/** Gives the address of the page's next WebSocket that the server accepts. Earlier attempts may fail. */
export function nextSocket(page: Page): Promise<string> {
  return new Promise((found) =>
    page.on("websocket", (socket) => socket.once("framereceived", () => found(socket.url()))),
  );
}

const turn = (page: Page, state: "hidden" | "visible") =>
  page.evaluate((value) => {
    Object.defineProperty(document, "visibilityState", { value, configurable: true });
    document.dispatchEvent(new Event("visibilitychange"));
  }, state);

/** Makes the page believe that another app is in the foreground. */
export const putAway = (page: Page) => turn(page, "hidden");
export const takeUp = (page: Page) => turn(page, "visible");

interface Point {
  x: number;
  y: number;
}

export async function press(page: Page, [first, ...others]: Point[]): Promise<() => Promise<void>> {
  const session = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...touchPoints: Point[]) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints });
  await touch("touchStart", first!);
  for (const point of others) await touch("touchMove", point);
  return async () => void (await touch("touchEnd"));
}

/** Drags a finger down or up the middle of the screen. */
export async function drag(page: Page, ...heights: number[]): Promise<void> {
  const lift = await press(
    page,
    heights.map((y) => ({ x: 195, y })),
  );
  await lift();
}

/** Replaces all videos, and the covers of the samples, by a wide one. */
export function showWideFilms(page: Page): Promise<unknown> {
  return page.route("**/media/**", (route) => {
    const request = route.request();
    const isVideo = request.resourceType() === "media";
    if (!isVideo && !/films\/.+\.webp/.test(request.url())) return route.fallback();
    const film = `/media/films/camp.${isVideo ? "mp4" : "webp"}`;
    return route.continue({ url: new URL(film, request.url()).href });
  });
}

const devices: BrowserContext[] = [];

/** Opens a page on a device of its own. Test files that use this must call `closeDevices` after each test. */
export async function newDevice(browser: Browser, baseURL?: string): Promise<Page> {
  const device = await browser.newContext({ baseURL });
  devices.push(device);
  return device.newPage();
}

/** Closes the devices, which would otherwise go on running and slow down later tests. */
export async function closeDevices(): Promise<void> {
  await Promise.all(devices.splice(0).map((device) => device.close()));
}

export async function openAsSomebody(browser: Browser, baseURL?: string) {
  const page = await newDevice(browser, baseURL);
  const socket = nextSocket(page);
  await openApp(page);
  await button(page, "我的").click();
  await signInBySms(page, newPhone());
  const id = (await socket).split("/ws/")[1]!;

  const push = async (route?: string) => {
    const data = { user_id: id, content: "上首页了", route };
    const reply = await page.request.post("/dev/push", { data });
    expect(reply.ok()).toBe(true);
  };
  return { page, id, push };
}

/** Opens the app as a new user who has bought 100 points and used up the free pictures and videos. */
export async function openWithPoints(page: Page): Promise<void> {
  await openApp(page);
  await button(page, "我的").click();
  const phone = newPhone();
  const signed = page.waitForRequest((request) => "authorization" in request.headers());
  await signInBySms(page, phone);
  await page.request.post("/dev/allowance", { data: { phone } });
  const { authorization = "" } = (await signed).headers();
  const options = { headers: { authorization }, data: { rule_id: 1 } };
  const order = await page.request.post("/api/v1/order/nimbo/h5/url", options);
  await page.request.post(`${(await order.json()).data.h5_url}/confirm`);
}

/** Types as on a Chinese keyboard: the text stays underlined, like a word that isn't finished. */
export async function compose(page: Page, text: string): Promise<void> {
  const keyboard = await page.context().newCDPSession(page);
  const caret = { selectionStart: text.length, selectionEnd: text.length };
  await keyboard.send("Input.imeSetComposition", { text, ...caret });
  await keyboard.detach();
}
