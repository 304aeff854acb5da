/*
 * Exercises two tabs of the home page, the one for followed people and the one for a city. The
 * first test dismisses one suggestion, follows two others and narrows the posts to one person; the
 * second changes the city in a panel. Both reload near the end, so the last checks hold only if
 * the choice outlived the page.
 */
import { expect, type Page, test } from "@playwright/test";
import { button, newPhone, openApp, settle, signInBySms } from "./person";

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

test("shows a newcomer what people post as soon as they are followed", async ({ page }) => {
  await openFollowTab(page);
  await expect(page.getByText("还没有关注，在这里查看你关注的人～")).toBeVisible();
  await page.getByLabel("不再推荐周一鸣").click();
  await expect(suggestion(page, "周一鸣")).toHaveCount(0);
  const people = page.getByRole("navigation", { name: "关注的人" });
  for (const name of ["林晚晴", "陈屿"]) {
    await suggestion(page, name).getByRole("button", { name: "关注", exact: true }).click();
    await expect(suggestion(page, name).getByText("已关注")).toBeVisible();
    await expect(people.getByRole("button", { name })).toBeVisible();
  }
  await expect(page.getByText("还没有关注，在这里查看你关注的人～")).toHaveCount(0);

  await people.getByRole("button", { name: "陈屿" }).click();
  // Starts from the parent of the navigation, so that articles elsewhere on the page don't count.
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
  // The app ignores a hasty second tap while the tab is loading.
  await expect(page.getByRole("feed", { name: "杭州" })).toBeVisible();
  await settle(page);
  await button(page, "杭州").click();
  const panel = page.getByRole("dialog", { name: "选择城市" });
  const province = panel.getByRole("group", { name: "省份" }).getByRole("button", { name: "上海" });
  await province.click();
  // Choosing a province settles nothing yet. This tap closes the panel while the tab is still
  // named 杭州, and the next tap opens it with 上海 still marked. The city picked after that is what
  // renames the tab.
  await button(page, "杭州").click();
  await expect(panel).toHaveCount(0);
  await button(page, "杭州").click();
  await expect(province).toHaveAttribute("aria-current", "true");
  await panel.getByRole("group", { name: "城市" }).getByText("上海").click();
  await expect(panel).toHaveCount(0);
  await expect(page.getByText("《二十二楼的晚安》").last()).toBeVisible();
  await settle(page);
  await page.reload();
  await expect(button(page, "上海")).toBeVisible();
});
