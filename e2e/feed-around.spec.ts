import { expect, type Page, test } from "@playwright/test";
import { button, newPhone, openApp, settle, signInBySms } from "./person";

const campaigns = (baseURL = "") => baseURL.replace(/\d+$/, (port) => String(Number(port) + 1000));

async function openFollowTab(page: Page): Promise<void> {
  await openApp(page);
  await button(page, "我的").click();
  await signInBySms(page, newPhone());
  await button(page, "首页").click();
  await button(page, "关注").first().click();
}

function suggestion(page: Page, name: string) {
  return page.getByRole("listitem").filter({ hasText: name });
}

test("lets a newcomer choose people in peace, then shows what these have posted", async ({
  page,
}) => {
  await openFollowTab(page);
  await expect(page.getByText("还没有关注，在这里查看你关注的人～")).toBeVisible();
  for (const name of ["林晚晴", "陈屿"])
    await suggestion(page, name).getByRole("button", { name: "关注", exact: true }).click();
  await page.getByLabel("不再推荐周一鸣").click();
  await expect(suggestion(page, "周一鸣")).toHaveCount(0);
  await expect(suggestion(page, "陈屿").getByText("已关注")).toBeVisible();

  await button(page, "看看新关注的人").click();
  const people = page.getByRole("navigation", { name: "关注的人" });
  await people.getByRole("button", { name: "陈屿" }).click();
  const cards = people.locator("..").getByRole("article");
  await expect(cards.filter({ hasText: "陈屿" }).first()).toBeVisible();
  await expect(cards.filter({ hasText: "林晚晴" })).toHaveCount(0);

  await page.reload();
  await button(page, "关注").first().click();
  await expect(people).toBeVisible();
  await expect(suggestion(page, "周一鸣")).toHaveCount(0);
});

test("turns to another city, and remembers it", async ({ page }) => {
  await openApp(page);
  await button(page, "杭州").click();
  await button(page, "杭州").click();
  const panel = page.getByRole("dialog", { name: "选择城市" });
  await panel.getByRole("group", { name: "省份" }).getByText("上海").click();
  await panel.getByRole("group", { name: "城市" }).getByText("上海").click();
  await expect(panel).toHaveCount(0);
  await expect(page.getByText("《二十二楼的晚安》").last()).toBeVisible();
  await page.reload();
  await expect(button(page, "上海")).toBeVisible();
});

async function openWebPage(page: Page, url: string) {
  await page.goto(`/activity-webview?title=活动&url=${encodeURIComponent(url)}`);
  await settle(page);
  return page.frameLocator("iframe");
}

test("goes with a campaign page: into the app, around in it, and out", async ({
  page,
  baseURL,
}) => {
  await openApp(page);
  const campaign = await openWebPage(page, `${campaigns(baseURL)}/activity/spring-drama-week/`);
  const title = page.getByRole("heading", { level: 1 }).last();

  await campaign.getByRole("button", { name: "春日抽奖" }).click();
  await expect(page).toHaveURL("/lottery");
  await settle(page);
  await button(page, "返回").last().click();
  await settle(page);

  await campaign.getByRole("button", { name: "叫上朋友" }).click();
  await expect(page.getByRole("dialog", { name: "分享" })).toContainText("春日短剧周");
  await button(page, "取消").click();
  await settle(page);

  await campaign.getByRole("link", { name: "活动规则" }).click();
  await expect(title).toHaveText("活动规则");
  await button(page, "返回").click();
  await expect(title).toHaveText("活动");
  await campaign.getByRole("link", { name: "活动规则" }).click();
  await expect(title).toHaveText("活动规则");

  // The browser's own history has the page's steps too; leaving must skip them.
  await page.evaluate(() => history.back());
  await expect(title).toHaveText("活动");
  await button(page, "返回").click();
  await expect(page).toHaveURL("/");
});

test("answers the house's own web pages and nobody else's", async ({ page, baseURL }) => {
  const ask = `<p id="reply">-</p><script>
    addEventListener("message", ({ data }) => (reply.textContent = JSON.stringify(data)));
    parent.postMessage('{"method":"bridge.ping","id":7}', "*");
    try { parent.document.title = "seized"; } catch {}
  </script>`;
  const own = `${campaigns(baseURL)}/activity/ask`;
  const foreign = "http://campaign.test/ask";
  const leading = `${campaigns(baseURL)}/activity/leading`;
  const lead = `<script>location.replace("${foreign}")</script>`;
  for (const [url, body] of [
    [own, ask],
    [foreign, ask],
    [leading, lead],
  ] as const)
    await page.route(url, (route) => route.fulfill({ contentType: "text/html", body }));
  await openApp(page);

  const reply = async (url: string) => (await openWebPage(page, url)).locator("#reply");
  await expect(await reply(own)).toHaveText(
    '{"id":"7","ok":true,"result":{"channel":"NimboNative","platform":"android","app":"nimbo"}}',
  );
  const silence = await reply(leading);
  await expect(silence).toBeVisible();
  await page.waitForTimeout(500);
  await expect(silence).toHaveText("-");
  await expect(page).toHaveTitle("澜朵");
});

test("says so when a web page can't be reached, and shows none of the app's own", async ({
  page,
  baseURL,
}) => {
  await openApp(page);
  const lost = `${campaigns(baseURL)}/activity/lost`;
  await page.route(lost, (route) => route.abort());
  await openWebPage(page, lost);
  await expect(page.getByText("加载失败，请检查网络")).toBeVisible();
  await openWebPage(page, `${baseURL}/setting`);
  await expect(page.getByText("缺少活动链接")).toBeVisible();
});
