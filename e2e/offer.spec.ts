/*
 * Drives the path of a script to the market and off it again, through the app's pages and the
 * server's own answers. Two tests publish through the form that `openOffer` reaches from the
 * script list; the third puts the offer in by a direct request and then deletes the script in the
 * app. Titles carry the time of the run where the public list is searched for them later.
 */
import { expect, type Locator, type Page, test } from "@playwright/test";
import {
  button,
  compose,
  inReach,
  newPhone,
  openApp,
  openAsAuthor,
  sampleScriptCard,
  settle,
  signInBySms,
} from "./person";

/**
 * The script list must be open already, because the edit button is looked up inside the card that
 * is passed in.
 */
async function openOffer(page: Page, script: Locator): Promise<void> {
  await script.getByRole("button", { name: "编辑剧本" }).click();
  await button(page, "上传到剧本市场").click();
  await settle(page);
}

test(
  "a script is put on offer once, though its author leaves, the answer is lost and the app closed",
  { tag: "@own" },
  async ({ page: first, context }) => {
    const title = `灯塔${Date.now()}`;
    let page = first;
    await openAsAuthor(page);
    await page.goto("/script/list");
    await openOffer(page, sampleScriptCard(page));

    await page.getByLabel("剧本标题").fill(title);
    // A refused price must bring its message into view and move the focus to the field. Typing
    // 12.5 then has to clear the message before anything is sent again.
    await page.getByLabel("价格").fill("-1");
    await button(page, "发布到剧本市场").click();
    await expect(page.getByText("请输入正确的价格")).toBeInViewport();
    await expect(page.getByLabel("价格")).toBeFocused();
    await page.getByLabel("价格").fill("12.5");
    await expect(page.getByText("请输入正确的价格")).toHaveCount(0);

    const newTag = inReach(page.getByPlaceholder("输入标签后按回车添加"));
    await newTag.click();
    // The text stays in the field and is never confirmed with Enter here. It has to outlast
    // leaving the form, and the last check expects it among the tags, so publishing must also take
    // a tag that is still being typed.
    await compose(page, "guzhuang");
    await button(page, "返回").click();
    await button(page, "上传到剧本市场").click();
    await settle(page);
    await expect(newTag).toHaveValue("guzhuang");

    await page.route("**/api/v1/scripts", async (route) => {
      // The request really reaches the server, and only the answer is dropped. The project
      // requests are cut off after this and before the abort, so the app can't look up the result
      // once it sees the failure.
      await route.fetch();
      // Keeps the app from learning whether the script has arrived.
      await page.route("**/api/v1/projects/**", (next) => next.abort());
      await route.abort();
    });
    await button(page, "发布到剧本市场").click();
    await expect(page.getByText(/^未能确认是否成功/)).toBeVisible();
    // Both routes belong to this page and end with it. The new page shares the context's storage,
    // so the sign-in and whatever the app has kept there are still available.
    await page.close();

    page = await context.newPage();
    await page.goto("/script/list");
    await openOffer(page, sampleScriptCard(page));
    // No field is filled in again after this, so the second attempt has to do without new input.
    await page.reload();
    await button(page, "发布到剧本市场").click();
    await expect(page.getByText("上传成功！")).toBeVisible();
    await expect(page).toHaveURL("/script/list");
    await expect(sampleScriptCard(page)).toContainText("已上架");

    const { items } = await (await page.request.get("/api/v1/scripts?size=50")).json();
    const offers = items.filter((item: { title: string }) => item.title === title);
    // `toMatchObject` also compares the length of an array. A second offer with this title would
    // fail here, even if its price and tags were right.
    expect(offers).toMatchObject([{ price: 12.5, tags: ["guzhuang"] }]);
  },
);

test("an offer without a price asks first, and the next one begins with the last price", async ({
  page,
}) => {
  // A script that no other test offers.
  const script = inReach(page.getByRole("article")).filter({ hasText: "长安灯火" });
  // A locator is looked up anew at each use, so this one serves both visits to the form.
  const price = page.getByRole("textbox", { name: "价格" });
  await openAsAuthor(page);
  await page.goto("/script/list");
  await openOffer(page, script);
  await price.fill("");
  await button(page, "发布到剧本市场").click();
  await expect(page.getByText("将免费公开，所有人都能免费获取")).toBeVisible();
  // Choosing to enter a price must publish nothing and lead back to the empty field.
  await button(page, "填写价格").click();
  await expect(price).toBeFocused();
  await price.fill("12.5");
  await button(page, "发布到剧本市场").click();
  await expect(page.getByText("上传成功！")).toBeVisible();

  await openOffer(page, script);
  await expect(price).toHaveValue("12.5");
  await price.fill("");
  await button(page, "发布到剧本市场").click();
  // The same question is answered the other way this time, which publishes without a price.
  await button(page, "免费公开").click();
  await expect(page.getByText("上传成功！")).toBeVisible();
});

test(
  "deleting a script names what another device has added to it, and takes it off the market",
  { tag: "@own" },
  async ({ page }) => {
    const title = `潮声${Date.now()}`;
    await openApp(page);
    await button(page, "我的").click();
    await signInBySms(page, newPhone());
    await page.goto("/script/list");
    await button(page, "创建剧本").click();
    await page.getByLabel("消息", { exact: true }).fill("你好");
    await button(page, "发送").click();
    // The wait begins before the tap and is awaited after it, since a request sent during the tap
    // would otherwise be missed.
    const saving = page.waitForRequest(/\/projects\/.*\/script$/);
    await button(page, "返回").last().click();
    const saved = await saving;
    await button(page, "编辑剧本").click();
    await expect(inReach(page.getByText("你好", { exact: true }))).toBeVisible();

    const { authorization = "" } = saved.headers();
    // In an address that ends in `/projects/42/script`, the last part is `script` and the one
    // before it, `42`, is the id.
    const project_id = saved.url().split("/").at(-2);
    const sendElsewhere = async (path: string, data: object) => {
      // `page.request` bypasses the app's own code, so the open page learns nothing of these
      // changes. The header that the app sent is passed on, which makes the server see the same
      // user.
      const reply = await page.request.post(path, { headers: { authorization }, data });
      expect(reply.ok()).toBe(true);
    };
    const episode = { title: "来信", episode_number: 1, description: "老人收到一封旧信。" };
    await sendElsewhere("/api/v1/episodes/", { project_id, ...episode });
    const offer = {
      title,
      genre: "悬疑",
      description: "旧信",
      script_data: { title },
      is_public: true,
    };
    await sendElsewhere("/api/v1/scripts", { project_id, ...offer });

    await button(page, "更多").click();
    await button(page, "删除剧本").click();
    const question = page.getByRole("dialog", { name: "删除剧本" });
    // The one episode was added behind the app's back, so the count can't come from what the page
    // knew before.
    await expect(question).toContainText("会失去 1 集大纲");
    await expect(question).toContainText("从剧本市场下架");
    await button(page, "删除").click();
    await expect(page.getByText("剧本已同步删除")).toBeVisible();
    expect(await (await page.request.get("/api/v1/scripts?size=50")).text()).not.toContain(title);
  },
);
