/*
 * Lets two users take turns in one browser and checks that neither sees anything of the other.
 * Routes put a personal mark before the texts in each user's answers, and a script in the page
 * looks for the other's mark in every frame. Before each login the former user's mark is banned;
 * afterwards all tabs are visited and the findings must be empty.
 */
import { type APIRequestContext, expect, type Page, test } from "@playwright/test";
import { SAMPLE_PEOPLE } from "../server/sample/people";
import {
  button,
  expire,
  newPhone,
  openApp,
  runIntoLogin,
  settle,
  signInByPassword,
  smsCode,
} from "./person";

const PASSWORD = "story2025";
const TABS = ["首页", "圈子", "消息", "我的"];
/**
 * Requests whose answers stay unmarked. It is matched against the address, a space and the body,
 * so "newPost/info " fits only an address that ends there.
 */
const FOR_ALL = /(tag|division|activity)\/list|newPost\/info |"type_list":\[1,2\]/;
/**
 * Turns "title":"欢迎" into "title":"甲｜欢迎". Empty values and those that begin with http stay as they
 * are, so links keep working.
 */
const TEXTS = /"(user_name|name|title|content)":"(?!http)([^"]+)"/g;

interface Person {
  readonly phone: string;
  readonly mark: string;
}

/**
 * Creates the account through the API alone. The follow and the pushed message give the new user
 * something to see, since each tab must later show a marked text.
 */
async function register(request: APIRequestContext, mark: string): Promise<Person> {
  const phone = newPhone();
  await request.post("/api/v2/login/phone/sms", { data: { phone } });
  const form = { phone, sms_code: await smsCode(request, phone), password: PASSWORD };
  const reply = await request.post("/api/v2/login/register/password", {
    data: { ...form, confirm_password: PASSWORD },
  });
  const headers = { authorization: `Bearer ${(await reply.json()).data}` };
  const follow = { be_user_id: SAMPLE_PEOPLE[0].id, status: true };
  await request.post("/api/v1/user/followed", { headers, data: follow });
  const info = await request.get("/api/v1/user/info", { headers });
  const { user_id } = (await info.json()).data;
  await request.post("/dev/push", { data: { user_id, title: "欢迎", content: "从这里开始" } });
  return { phone, mark };
}

/** Puts the signed-in person's mark before texts in the server's answers. */
async function markReplies(page: Page, people: readonly Person[]): Promise<void> {
  const owners = new Map<string, Person | undefined>();
  await page.route("**/api/v2/login/password", async (route) => {
    const reply = await route.fetch();
    const { phone } = route.request().postDataJSON();
    // Notes the owner of the new token before the page receives it, so even the first request with
    // that token is marked.
    owners.set(
      `Bearer ${(await reply.json()).data}`,
      people.find((person) => person.phone === phone),
    );
    await route.fulfill({ response: reply });
  });
  await page.route("**/api/v1/**", async (route) => {
    const request = route.request();
    const owner = owners.get(request.headers().authorization ?? "");
    if (!owner || FOR_ALL.test(`${request.url()} ${request.postData()}`)) return route.continue();
    const response = await route.fetch();
    const body = (await response.text()).replaceAll(TEXTS, `"$1":"${owner.mark}$2"`);
    await route.fulfill({ response, body });
  });
}

/** Runs in the page. */
function watchFrames(): void {
  // Each full page load starts this afresh with nothing banned, so a ban lasts only as long as the
  // document.
  const watch = { banned: "", seen: [] as string[] };
  Object.assign(window, { watch });
  (function look() {
    const text = document.body?.innerText ?? "";
    // indexOf finds an empty string at 0 in any text, so without this test each frame would count
    // as a finding before the ban.
    const at = watch.banned ? text.indexOf(watch.banned) : -1;
    if (at >= 0) watch.seen.push(`${location.pathname}: ${text.slice(at, at + 20)}`);
    requestAnimationFrame(look);
  })();
}

/**
 * Changes the object in place, since the loop in the page keeps its own reference to it.
 */
const ban = (page: Page, mark: string) =>
  page.evaluate((banned) => void Object.assign(Reflect.get(window, "watch"), { banned }), mark);

const CHAT_PICTURE = "/media/from-a-chat.webp";

/** Runs in the page. */
async function keepPicture(address: string): Promise<void> {
  // An empty response is enough, as only the presence of the entry is checked.
  const pictures = await caches.open("appImageCacheKey");
  await pictures.put(address, new Response());
}

const isPictureKept = (page: Page) =>
  page.evaluate((address) => caches.match(address).then(Boolean), CHAT_PICTURE);

test("ten users in a row see nothing of the one before", async ({ page, request }) => {
  test.setTimeout(120_000);
  const people = [await register(request, "甲｜"), await register(request, "乙｜")] as const;
  await markReplies(page, people);
  // Must come before the app opens, because it takes effect from the next page load.
  await page.addInitScript(watchFrames);
  await openApp(page);

  for (let turn = 0; turn < 10; turn++) {
    const [person, former] = [people[turn % 2]!, people[(turn + 1) % 2]!];
    // Turns 0, 1, 4, 5, 8 and 9 use an expired login, the others the account page, so both users
    // arrive in both ways.
    if (turn % 4 < 2) {
      await expire(page, former.phone);
      await runIntoLogin(button(page, "圈子"));
    } else {
      await page.goto("/account/switch");
      await button(page, "添加账号").click();
    }
    await expect(button(page, "密码登录")).toBeVisible();
    await settle(page);
    // Bans the mark only once the login page is up, as the former user's texts were rightly on the
    // screen until then.
    await ban(page, former.mark);
    await signInByPassword(page, person.phone, PASSWORD);
    await expect(page).toHaveURL("/home");
    await expect.poll(() => isPictureKept(page)).toBe(false);

    for (const tab of TABS) {
      await page.getByRole("navigation", { name: "主导航" }).getByText(tab).click();
      if (tab === "首页")
        await page.getByRole("navigation", { name: "首页频道" }).getByText("关注").click();
      await expect(page.getByText(person.mark).filter({ visible: true }).first()).toBeVisible();
    }
    expect(await page.evaluate(() => Reflect.get(window, "watch").seen)).toEqual([]);
    // Leaves a picture behind for the next turn, which must find it deleted after the login.
    await page.evaluate(keepPicture, CHAT_PICTURE);
  }
  // Requests that are still running don't matter any more.
  await page.unrouteAll({ behavior: "ignoreErrors" });
});
