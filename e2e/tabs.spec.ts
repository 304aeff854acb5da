/*
 * Opens several tabs in one browser context, so that they share storage, and checks that drafts,
 * consent and login stay consistent between them. Some tabs run the whole app. Others, from
 * openBare, load only a bundle and work on the stored data directly, which lets a test save,
 * delete or withdraw consent without any page of the app.
 */
import { type BrowserContext, expect, type Page, test } from "@playwright/test";
import { bundle } from "./bundle";
import {
  button,
  dismissCheckIn,
  expire,
  field,
  newPhone,
  openApp,
  settle,
  signInBySms,
} from "./person";

/**
 * Gives only the types. The value exists in the tabs from openBare, where the functions passed to
 * evaluate run.
 */
declare const saved: typeof import("./savedBundle");

/** Opens a tab that runs only `script` instead of the app, to work directly on the stored data. */
async function openBare(context: BrowserContext, script: string): Promise<Page> {
  const page = await context.newPage();
  // A plain picture from the same origin shares the storage of the app without starting it.
  await page.goto("/icons/favicon.svg");
  // Puts the bundle on globalThis, where later evaluate calls can reach it.
  await page.evaluate(`${script}; globalThis.saved = saved; saved.GStorage.init()`);
  return page;
}

/**
 * Starts all the saves at once, to make them compete within the tab as well as between tabs.
 */
function save(tab: Page, names: string[]) {
  return tab.evaluate(
    (all) => Promise.all(all.map((title) => saved.postDrafts.save({ title }))),
    names,
  );
}

function titles(tab: Page) {
  return tab.evaluate(() =>
    saved.postDrafts
      .latestFirst()
      .map(({ title }) => title)
      .toSorted(),
  );
}

test("drafts saved and deleted in two tabs at once stay so", async ({ context }) => {
  const script = await bundle("savedBundle.ts", "saved");
  const tabs = [await openBare(context, script), await openBare(context, script)];
  // Keeps the result for draft "a", whose id is needed to delete it.
  const [[a]] = await Promise.all([
    save(tabs[0]!, ["a", "b", "c"]),
    save(tabs[1]!, ["d", "e", "f"]),
  ]);
  for (const tab of tabs) await expect.poll(() => titles(tab)).toEqual([..."abcdef"]);

  await tabs[0]!.evaluate((id) => saved.postDrafts.delete(id, saved.decided()), a!.id);
  await save(tabs[1]!, ["g"]);
  // The second tab knew "a" when it saved "g", yet must not bring it back. The tab opened last has
  // only the stored data to go by.
  for (const tab of [...tabs, await openBare(context, script)])
    await expect.poll(() => titles(tab)).toEqual([..."bcdefg"]);
});

test(
  "an older version of the app stores its last words, stops for a newer version, and says so",
  { tag: "@firefox" },
  async ({ page, context }) => {
    await openApp(page);
    await page.goto("/create_post");
    await settle(page);
    const newer = await context.newPage();
    await newer.goto("/icons/favicon.svg");

    await field(page, "请输入帖子内容...").fill("last words");
    const written = await newer.evaluate(
      () =>
        new Promise((resolve) => {
          // Asking for version 99 tells the older page to close its connection, and the opening
          // succeeds only after that. Reading at once shows whether the text was stored before the
          // close.
          const opening = indexedDB.open("boxes", 99);
          opening.onsuccess = () => {
            const cache = opening.result.transaction("localCache").objectStore("localCache");
            const drafts = cache.get("held_post_drafts");
            drafts.onsuccess = () => resolve(drafts.result);
          };
        }),
    );
    expect(written).toContain("last words");
    await expect(page.getByRole("heading", { name: "澜朵有新版本" })).toBeVisible();
    await expect(page.getByRole("textbox")).toHaveCount(0);
  },
);

test("the consent is one answer for all tabs", async ({ context }) => {
  const [one, other] = [await context.newPage(), await context.newPage()];
  for (const tab of [one, other]) {
    // Must precede the first visit to have an effect on it.
    await dismissCheckIn(tab);
    await tab.goto("/");
    await expect(button(tab, "同意")).toBeVisible();
  }
  const closed = other.getByText("澜朵已关闭");
  await button(one, "不同意").click();
  await expect(closed).toBeVisible();

  await button(one, "重新打开").click();
  const tracked: string[] = [];
  // Listens from before the consent, so that nothing sent after it is missed.
  other.on("request", (request) => tracked.push(request.postData() ?? ""));
  await button(one, "同意").click();
  await expect(closed).toHaveCount(0);
  await expect.poll(() => tracked.join()).toContain("tab_home_discover");

  const third = await openBare(context, await bundle("savedBundle.ts", "saved"));
  // Withdraws the consent in storage alone, so the open tab has to learn of it from there.
  await third.evaluate(() => saved.GStorage.setting.put("privacyAccepted", false));
  await button(other, "杭州").click();
  // That nothing is sent can't be polled for, so the test allows two seconds for a wrong request
  // to show up.
  await other.waitForTimeout(2000);
  expect(tracked.join()).not.toContain("tab_home_city");
});

test("a text stays in its tab for its writer only, while another user signs in on another tab", async ({
  context,
}) => {
  test.slow();
  const [one, other] = [await context.newPage(), await context.newPage()];
  const [phone, nextPhone] = [newPhone(), newPhone()];
  // Signs in on the second tab only; the others have to notice it themselves.
  const signIn = async (as: string) => {
    await settle(other);
    await other.goto("/login");
    await signInBySms(other, as);
  };
  await openApp(other);
  await signIn(phone);

  await one.goto("/create_post");
  const title = one.getByPlaceholder("请输入帖子标题...");
  await title.fill("写到一半");
  await expire(other, phone);
  // Either tab may meet the expired login first, so the check below joins both addresses.
  await other.reload();
  // The tab that first notices the expired login opens the login page.
  await expect.poll(() => one.url() + other.url()).toContain("/login");
  await expect(title).toHaveValue("写到一半");

  await signIn(phone);
  await expect(one).toHaveURL("/create_post");
  await expect(title).toHaveValue("写到一半");

  const chat = await context.newPage();
  await chat.goto("/chat/10000000-0000-4000-8000-000000000003");
  const message = chat.getByRole("textbox", { name: "消息", exact: true });
  await message.fill("还没发出");
  await other.goto("/setting");
  await button(other, "退出登录").click();
  await button(other, "确定退出").click();
  await expect(button(chat, "登录")).toBeVisible();
  await signIn(phone);
  await expect(message).toHaveValue("还没发出");
  // The message must also outlast a reload, so it can't be held in the memory of the page alone.
  await chat.reload();
  await expect(message).toHaveValue("还没发出");
  await expect(title).toHaveValue("写到一半");

  // With a different user, both tabs must leave the pages that hold the first writer's texts.
  await signIn(nextPhone);
  await expect(chat).toHaveURL("/");
  await expect(one).toHaveURL("/");
  await expect(title).toHaveCount(0);
});
