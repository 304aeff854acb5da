import {
  type APIRequestContext,
  type Browser,
  type BrowserContext,
  expect,
  type Locator,
  type Page,
} from "@playwright/test";
import { beginSettled, rememberSettled } from "./settledState";

/** A number that no other test uses. */
export function newPhone(): string {
  return `139${String(Math.floor(Math.random() * 1e8)).padStart(8, "0")}`;
}

/** Leaves out what is inert: it may still show, on its way out or below something, but takes no tap. */
export function inReach(found: Locator): Locator {
  return found.and(found.page().locator(":not([inert], [inert] *)"));
}

/** A text is the whole name. */
export function button(page: Page, name: string | RegExp): Locator {
  return inReach(page.getByRole("button", { name, exact: true }));
}

export function field(page: Page, hint: string): Locator {
  return inReach(page.getByPlaceholder(hint));
}

/**
 * Types over what a field holds. In Firefox the app notices only keys: neither what `fill` puts there
 * nor Chinese, unless a letter or a digit follows.
 */
export async function type(page: Page, hint: string, text: string): Promise<void> {
  await field(page, hint).press("ControlOrMeta+A");
  await field(page, hint).pressSequentially(text);
}

/**
 * Waits until no page is on its way in or out, a tap in the place of the last one counts again, and the
 * browser's history has followed: a step back or a reload before that would cross the app's own step. The
 * cards that show before the app are no page.
 */
export async function settle(page: Page): Promise<void> {
  await page.waitForFunction(() => {
    const marks: { key: string }[] = history.state?.marks ?? [];
    const remembered = marks.filter(({ key }) => !key.endsWith(" step"));
    const { length } = document.querySelectorAll("[data-transition]");
    return length > 0 && remembered.length === length;
  });
  // Only now: a step back shows in the history first.
  const moving = page.locator("[data-transition]:not([data-phase=shown]), [data-tap-guard=any]");
  await expect(moving).toHaveCount(0);
}

/** Waits until nothing slides to its place any more, such as a strip that a finger has turned. */
export async function comeToRest(page: Page): Promise<void> {
  await page.waitForFunction(
    () => !document.getAnimations().some((each) => each instanceof CSSTransition),
  );
}

/** Comes as somebody who has agreed to the terms, and waved the day's reminder off, before the test begins. */
export async function openApp(page: Page): Promise<void> {
  await tapLikeAPerson(page);
  const canKeep = page.context().browser()?.browserType().name() === "chromium";
  const isSettled = canKeep && (await beginSettled(page));
  await page.goto("/");
  if (isSettled) await settle(page);
  else await agree(page);
  if (canKeep && !isSettled) await rememberSettled(page);
  // Whoever signs in is reminded too.
  await dismissCheckIn(page);
}

/**
 * So soon after a change, the app takes a tap in the place of the last one for a double tap. Meanwhile a
 * shield lies there, so that the runner waits with the next click as people do. A click that has counted
 * since then takes the shield away: the next one there counts too.
 */
function tapLikeAPerson(page: Page): Promise<unknown> {
  return page.addInitScript(() => {
    const sheet = new CSSStyleSheet();
    // It is up a frame later: the second click of a double one is for the app to judge.
    sheet.replaceSync(`
      [data-tap-guard]::after {
        content: ""; position: fixed; z-index: 1000; width: 80px; height: 80px;
        animation: raise 1ms;
      }
      @keyframes raise { from { width: 0 } }
    `);
    document.adoptedStyleSheets = [sheet];
    const { style } = sheet.cssRules[0] as CSSStyleRule;
    style.display = "none";
    let place = "";
    // The window's own listener lets no ignored click come so far.
    document.addEventListener(
      "click",
      ({ detail, clientX, clientY }) => {
        if (detail === 0) return;
        place = `${clientY - 40}px auto auto ${clientX - 40}px`;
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

/** Taps on a button that costs points. The app takes its price for seen after half a second, and not before. */
export async function pay(opener: Locator): Promise<void> {
  await opener.waitFor();
  await opener.page().waitForTimeout(500);
  await opener.click();
}

/** Waves the day's check-in off whenever it comes, unless something has opened over it. */
export async function dismissCheckIn(page: Page): Promise<void> {
  const reminder = inReach(page.getByRole("dialog", { name: "每日签到" }));
  await page.addLocatorHandler(reminder, () => reminder.getByLabel("关闭").click());
}

/** On the home tab: agrees to the terms, and waves off the day's reminder that follows. */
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

/** On the login page: agrees, asks for a code and signs in with it. */
export async function signInBySms(page: Page, phone: string): Promise<void> {
  await settle(page);
  await type(page, "请输入手机号", phone);
  await inReach(page.getByRole("checkbox")).check();
  await button(page, "获取验证码").click();
  await expect(page.getByText("验证码已发送，请注意查收")).toBeVisible();
  await type(page, "请输入验证码", await smsCode(page.request, phone));
  await button(page, "登录").click();
  await expect(page).not.toHaveURL("/login");
  await settle(page);
}

export async function signInByPassword(page: Page, phone: string, password: string): Promise<void> {
  await button(page, "密码登录").click();
  await type(page, "请输入手机号", phone);
  await type(page, "请输入登录密码", password);
  await inReach(page.getByRole("checkbox")).check();
  await button(page, "立即登录").click();
}

/** Comes as somebody who has written scripts, and has all else that the samples hold. */
export async function openAsAuthor(page: Page): Promise<void> {
  await openApp(page);
  await button(page, "我的").click();
  await signInByPassword(page, "13800000001", "nimbo2025");
  await expect(page).toHaveURL("/home");
}

/** On the page where the author's script becomes a film. */
export async function openSampleProduction(page: Page): Promise<void> {
  await openAsAuthor(page);
  await page.goto("/script/list");
  await inReach(page.getByText("雨夜来信")).first().click();
  await button(page, "后期制作").click();
  await expect(page.getByText(/^角色列表/)).toBeVisible();
  await settle(page);
}

/** Known by its name: other tests work on the author's other scripts, which changes their order. */
export function sampleScriptCard(page: Page): Locator {
  return inReach(page.getByRole("article")).filter({ hasText: "第三条规矩" });
}

export async function openSampleScript(page: Page): Promise<void> {
  await openAsAuthor(page);
  await page.goto("/script/list");
  await sampleScriptCard(page).getByRole("button", { name: "编辑剧本" }).click();
}

/** Comes as somebody new, and signs in. */
export async function openAsNewcomer(page: Page): Promise<void> {
  await openApp(page);
  await page.goto("/login");
  await signInBySms(page, newPhone());
}

/** Waits until a new post is there for everybody. */
export async function passReview(request: APIRequestContext, post_id: string): Promise<void> {
  const ask = () => request.post("/api/v1/newPost/info", { data: { post_id } });
  await expect.poll(async () => (await ask()).status(), { timeout: 20_000 }).toBe(200);
}

/** For this page alone: a fault ordered from the server would strike whichever test calls next. */
export async function failOnce(page: Page, path: string, status: number): Promise<void> {
  const json = { success: false, message: "服务暂时不可用，请稍后再试" };
  await page.route(`**${path}`, (route) => route.fulfill({ status, json }), { times: 1 });
}

export const expire = (page: Page, phone: string) =>
  page.request.post("/dev/expire", { data: { phone } });

/** Taps what needs a login, unless a call of the app's own has led to the login page first. */
export async function runIntoLogin(target: Locator): Promise<void> {
  const page = target.page();
  await expect(async () => {
    if (!page.url().endsWith("/login")) await target.click({ timeout: 2000 });
  }).toPass();
  await expect(page).toHaveURL("/login");
}

/** The address of the page's next socket that the server lets in. Tries before it may fail. */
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

/** Has another app in front of this one. */
export const putAway = (page: Page) => turn(page, "hidden");
export const takeUp = (page: Page) => turn(page, "visible");

const devices: BrowserContext[] = [];

/** Beside the test's own. A file that takes one ends each test with `closeDevices`. */
export async function newDevice(browser: Browser, baseURL?: string): Promise<Page> {
  const device = await browser.newContext({ baseURL });
  devices.push(device);
  return device.newPage();
}

/** Left open, they would run on and slow down all later tests of the worker. */
export async function closeDevices(): Promise<void> {
  await Promise.all(devices.splice(0).map((device) => device.close()));
}

/** Somebody new, on a device of their own. */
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

/** Comes as somebody new who has bought a hundred points, and needs them: the month's allowance is used up. */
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

/** Puts letters or a word there as a Chinese keyboard does: underlined until the next one, or a tap elsewhere. */
export async function compose(page: Page, text: string): Promise<void> {
  const keyboard = await page.context().newCDPSession(page);
  const caret = { selectionStart: text.length, selectionEnd: text.length };
  await keyboard.send("Input.imeSetComposition", { text, ...caret });
  await keyboard.detach();
}
