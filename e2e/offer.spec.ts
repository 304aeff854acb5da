import { expect, type Locator, type Page, test } from "@playwright/test";
import { button, compose, inReach, openAsAuthor, sampleScriptCard, settle } from "./person";

/** From the list of scripts. */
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
    await page.getByLabel("价格").fill("-1");
    await button(page, "发布到剧本市场").click();
    await expect(page.getByText("请输入正确的价格")).toBeInViewport();
    await expect(page.getByLabel("价格")).toBeFocused();
    await page.getByLabel("价格").fill("12.5");
    await expect(page.getByText("请输入正确的价格")).toHaveCount(0);

    const newTag = inReach(page.getByPlaceholder("输入标签后按回车添加"));
    await newTag.click();
    await compose(page, "guzhuang");
    await button(page, "返回").click();
    await button(page, "上传到剧本市场").click();
    await settle(page);
    await expect(newTag).toHaveValue("guzhuang");

    await page.route("**/api/v1/scripts", async (route) => {
      await route.fetch();
      // Nor does the app learn whether the offer is out.
      await page.route("**/api/v1/projects/**", (next) => next.abort());
      await route.abort();
    });
    await button(page, "发布到剧本市场").click();
    await expect(page.getByText(/^未能确认是否成功/)).toBeVisible();
    await page.close();

    page = await context.newPage();
    await page.goto("/script/list");
    await openOffer(page, sampleScriptCard(page));
    await page.reload();
    await button(page, "发布到剧本市场").click();
    await expect(page.getByText("上传成功！")).toBeVisible();
    await expect(page).toHaveURL("/script/list");
    await expect(sampleScriptCard(page)).toContainText("已上架");

    const { items } = await (await page.request.get("/api/v1/scripts?size=50")).json();
    const offers = items.filter((item: { title: string }) => item.title === title);
    expect(offers).toMatchObject([{ price: 12.5, tags: ["guzhuang"] }]);
  },
);

test("an offer without a price asks first, and the next one begins with the last price", async ({
  page,
}) => {
  // No other test offers this one.
  const script = inReach(page.getByRole("article")).filter({ hasText: "长安灯火" });
  const price = page.getByRole("textbox", { name: "价格" });
  await openAsAuthor(page);
  await page.goto("/script/list");
  await openOffer(page, script);
  await price.fill("");
  await button(page, "发布到剧本市场").click();
  await expect(page.getByText("将免费公开，所有人都能免费获取")).toBeVisible();
  await button(page, "填写价格").click();
  await price.fill("12.5");
  await button(page, "发布到剧本市场").click();
  await expect(page.getByText("上传成功！")).toBeVisible();

  await openOffer(page, script);
  await expect(price).toHaveValue("12.5");
  await price.fill("");
  await button(page, "发布到剧本市场").click();
  await button(page, "免费公开").click();
  await expect(page.getByText("上传成功！")).toBeVisible();
});
