/*
 * Covers the ways into the app: the consent question, a start with lost files, login by SMS or
 * password, registration and an expired login. Tests about the start open the address themselves,
 * while the others begin with openApp and reach the login by a tap, a link or expire. They then
 * check where the person lands and what is kept. The same phone number gets back its page and its
 * typed text, whereas another one must see nothing of the former user.
 */
import { expect, test } from "@playwright/test";
import {
  agree,
  button,
  expire,
  field,
  inReach,
  newPhone,
  openApp,
  runIntoLogin,
  settle,
  signInByPassword,
  signInBySms,
  smsCode,
} from "./person";

/**
 * The test of the expired login needs this account to have unread messages.
 */
const SAMPLE = { phone: "13800000001", password: "nimbo2025" };

test("shows the home tab, then asks for consent, and is over when it is refused", async ({
  page,
}) => {
  await page.goto("/");
  await expect(page.getByRole("main")).toContainText("首页");
  await button(page, "不同意").click();
  await expect(page.getByText("澜朵已关闭")).toBeVisible();
  await expect(page.getByRole("navigation")).toHaveCount(0);

  await button(page, "重新打开").click();
  await expect(page.getByRole("dialog")).toBeVisible();
  // Going back from the question counts as a refusal, just like the button.
  await page.goBack();
  await expect(page.getByText("澜朵已关闭")).toBeVisible();
});

// The star covers the part of the file name that can change. Each file is lost in a test of its
// own, since a missing script, style or later chunk stops the start at a different point.
for (const lost of ["index-*.js", "index-*.css", "bootstrapApp-*.js"])
  test(`offers a new try to a newcomer whose ${lost} is lost`, async ({ page }) => {
    await page.route(`**/assets/${lost}`, (route) => route.abort());
    await page.goto("/");
    await expect(page.getByText("澜朵没有加载出来")).toBeVisible();
    // The file must be available again before the tap, or the new try would fail as well.
    await page.unroute(`**/assets/${lost}`);
    await button(page, "重试").click();
    await expect(page.getByRole("navigation", { name: "主导航" })).toBeVisible();
    await expect(page.getByText("澜朵没有加载出来")).toBeHidden();
  });

test("says that it needs HTTPS where the home network opens it without", async ({
  page,
  baseURL,
}) => {
  // A browser grants localhost the rights of a secure page even without HTTPS, but not this host.
  // Each request is answered from the test server: /assets/a.js here is fetched as baseURL
  // followed by /assets/a.js.
  await page.route("http://phone.test/**", async (route) => {
    const { pathname } = new URL(route.request().url());
    await route.fulfill({ response: await route.fetch({ url: `${baseURL}${pathname}` }) });
  });
  await page.goto("http://phone.test/");
  await expect(page.getByRole("heading")).toHaveText("澜朵需要 HTTPS");
  // Requests that are still running don't matter any more.
  await page.unrouteAll({ behavior: "ignoreErrors" });
});

test("keeps the question open while the person reads the agreement", async ({ page }) => {
  await page.goto("/");
  await button(page, "《用户协议》").click();
  await expect(page.getByRole("heading", { name: "用户协议", exact: true })).toBeVisible();
  await page.goBack();
  await agree(page);
  await page.reload();
  await expect(page.getByRole("navigation", { name: "主导航" }).getByRole("button")).toHaveCount(5);
  // Gives a repeated question time to appear, since a count of zero would pass at once.
  await page.waitForTimeout(700);
  await expect(page.getByRole("dialog")).toHaveCount(0);
});

test(
  "signs a new number in on the way to the messages, and keeps it signed in",
  { tag: "@firefox" },
  async ({ page }) => {
    await openApp(page);
    // The double tap must open the login only once: a single step back has to end on the home tab.
    await button(page, "消息").dblclick();
    await expect(page).toHaveURL("/login");
    await page.goBack();
    await settle(page);
    await expect(page.getByRole("heading", { name: "首页" })).toBeVisible();

    await button(page, "消息").click();
    await signInBySms(page, newPhone());
    await expect(page.getByRole("heading", { name: "消息" })).toBeVisible();
    await page.reload();
    await expect(page.getByRole("heading", { name: "消息" })).toBeVisible();
    await button(page, "我的").click();
    await expect(page.getByRole("heading", { name: "我的" })).toBeVisible();
  },
);

test("brings a guest back to the page that asked for the login, and another user to the tabs", async ({
  page,
}) => {
  const post = "/post/circle-18";
  const phone = newPhone();
  const follow = button(page, "关注").first();
  await openApp(page);
  await page.goto(post);
  await follow.click();
  await signInBySms(page, phone);
  await expect(page).toHaveURL(post);

  // After the same expiry, a different number signs in and must land on the tabs, not on the post
  // that the former user had open.
  await expire(page, phone);
  await runIntoLogin(follow);
  await signInBySms(page, newPhone());
  await expect(page).toHaveURL("/home");
});

test("leads an expired login back to the login page once, with one toast, and shows the next person nothing of the last", async ({
  page,
}) => {
  await openApp(page);
  await button(page, "我的").click();
  await signInByPassword(page, SAMPLE.phone, SAMPLE.password);
  // The unread count is part of the button's name and may stand before or after 消息, so either end
  // may match.
  const messages = page.getByRole("navigation").getByRole("button", { name: /^消息|消息$/ });
  await expect(messages).toContainText(/\d+条未读/);
  const unread = await messages.innerText();

  // The wait starts before the login expires, since the toast may be gone by the time the address
  // is checked. It also fails if two matching toasts are there at once.
  const toast = page.getByText("暂未登录").waitFor();
  await expire(page, SAMPLE.phone);
  await runIntoLogin(messages);
  await toast;
  await expect(page).toHaveURL("/login");
  // Several requests may fail together; they must not put a second login page on top of the first.
  await expect(page.getByPlaceholder("请输入手机号")).toHaveCount(1);

  await signInBySms(page, newPhone());
  await expect(messages).not.toHaveText(unread, { useInnerText: true });
  // The former user's count must not come back from storage either.
  await page.reload();
  await expect(messages).not.toHaveText(unread, { useInnerText: true });
});

for (const [address, hint] of [
  ["/chat/10000000-0000-4000-8000-000000000002", "发消息..."],
  ["/director/upload-face", "请输入名称（必填）"],
] as const)
  test(`keeps what was typed at ${address} for whoever logs in again`, async ({ page }) => {
    const phone = newPhone();
    await openApp(page);
    await page.goto(address);
    await button(page, "登录").click();
    await signInBySms(page, phone);
    await field(page, hint).fill("写到一半");
    await expire(page, phone);
    // Nothing is tapped after the expiry, so the text is left exactly as typed when the login
    // appears.
    await expect(page).toHaveURL("/login");
    await signInBySms(page, phone);
    await expect(page).toHaveURL(address);
    await expect(field(page, hint)).toHaveValue("写到一半");
  });

test("registers with the six boxes, then signs in with the password", async ({ page }) => {
  const phone = newPhone();
  await openApp(page);
  await button(page, "我的").click();
  await button(page, "创建账号").click();
  await field(page, "请输入手机号").fill(phone);
  // Has enough characters but no digit, so it is the rule about letters and digits that refuses
  // it.
  await page.getByPlaceholder("请输入密码").fill("onlyletters");
  await page.getByPlaceholder("请确认密码").fill("onlyletters");
  // Stepping back from a form with content asks first; 继续编辑 must keep the phone number and
  // passwords for the steps below.
  await page.goBack();
  await button(page, "继续编辑").click();
  await inReach(page.getByRole("checkbox")).check();
  await button(page, "立即注册").click();
  await expect(page.getByRole("status")).toContainText("密码至少8位，需包含字母和数字");

  await page.getByPlaceholder("请输入密码").fill("wave2026");
  await page.getByPlaceholder("请确认密码").fill("wave2026");
  await button(page, "立即注册").click();
  await expect(page.getByText(`短信验证码已发送至 ${phone}`)).toBeVisible();
  // The code is typed on the keyboard without naming a field, so the focus has to be there
  // already.
  await expect(page.getByRole("textbox", { name: "验证码" })).toBeFocused();
  await page.keyboard.type(await smsCode(page.request, phone));
  await button(page, "立即注册").click();
  await expect(page.getByText("注册成功")).toBeVisible();

  // Registering doesn't sign the person in; the new password has to work in the login that
  // follows.
  await signInByPassword(page, phone, "wave2026");
  await expect(page.getByRole("heading", { name: "我的" })).toBeVisible();
});

test("leads from a registration that a link has opened to the login", async ({ page }) => {
  await openApp(page);
  await page.goto("/register");
  await page.getByLabel("手机号").fill(SAMPLE.phone);
  await button(page, "返回登录").click();
  await expect(page).toHaveURL("/login");
  // The number typed for the registration is carried over to the login.
  await expect(field(page, "请输入手机号")).toHaveValue(SAMPLE.phone);
});

test.describe("says clearly what went wrong", () => {
  // Leaves each test on a login form with a fresh number and the agreement ticked, so that only
  // the failure in question can stop it.
  test.beforeEach(async ({ page }) => {
    await openApp(page);
    await button(page, "我的").click();
    await page.getByPlaceholder("请输入手机号").fill(newPhone());
    await page.getByRole("checkbox").check();
  });

  test("with a wrong code", async ({ page }) => {
    await button(page, "获取验证码").click();
    await expect(page.getByPlaceholder("请输入验证码")).toBeFocused();
    await page.keyboard.type("000000");
    await button(page, "登录").click();
    await expect(page.getByRole("status")).toContainText("验证码错误");
    await expect(page).toHaveURL("/login");
  });

  test("with too many codes", async ({ page }) => {
    const phone = await page.getByPlaceholder("请输入手机号").inputValue();
    // Five codes are requested directly from the server, so the tap below asks for the sixth and
    // is refused.
    for (let sent = 0; sent < 5; sent++)
      await page.request.post("/api/v2/login/phone/sms", { data: { phone } });
    await button(page, "获取验证码").click();
    await expect(page.getByRole("status")).toContainText("发送过于频繁，请稍后再试");
  });

  test("without a network", async ({ page, context }) => {
    await context.setOffline(true);
    await button(page, "获取验证码").click();
    await expect(page.getByRole("status")).toContainText("网络");
    // The same form must work again once the network is back, without a reload.
    await context.setOffline(false);
    await button(page, "获取验证码").click();
    await expect(page.getByPlaceholder("请输入验证码")).toBeVisible();
  });
});
