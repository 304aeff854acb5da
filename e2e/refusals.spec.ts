/*
 * Drives the app in a browser while chosen server calls fail, and checks that the user sees an
 * error and keeps what was typed. Playwright routes give the canned answers, or failOnce spoils
 * one call, before the page acts. Lifting the canned answers then lets a retry get through.
 */
import { expect, type Page, type Route, test } from "@playwright/test";
import {
  button,
  drag,
  failOnce,
  inReach,
  newPhone,
  openApp,
  openAsAuthor,
  press,
  settle,
  signInBySms,
} from "./person";

/**
 * Sent with status 200, the default of fulfill, so looking at the status alone would take this
 * page for a success.
 */
const PAGE = { contentType: "text/html", body: "<!doctype html><p>系统维护中</p>" };
const UNKNOWN = { status: 404, json: { detail: "Not Found" } };
const TROUBLE = { status: 500, json: { success: false } };

/**
 * Replies only to the given method. The fallback passes other methods on to earlier routes and
 * then to the network, so a GET on the same path still works.
 */
const answer = (page: Page, method: string, path: string, reply: Parameters<Route["fulfill"]>[0]) =>
  page.route(path, (route) =>
    route.request().method() === method ? route.fulfill(reply) : route.fallback(),
  );

test("never reports success when the server has refused, whatever its answer looks like", async ({
  page,
}) => {
  await openAsAuthor(page);
  await answer(page, "DELETE", "**/api/v1/scripts/*", UNKNOWN);
  await answer(page, "POST", "**/api/v1/newPost/add/comment", PAGE);
  await answer(page, "POST", "**/api/v1/user/change", TROUBLE);

  await page.goto("/market");
  await page.getByRole("button", { name: /灯塔来信.*我的剧本/ }).click();
  await settle(page);
  await button(page, "删除剧本").click();
  await button(page, "确定删除").click();
  await expect(page.getByText("删除剧本失败，请稍后重试")).toBeVisible();
  await expect(button(page, "删除剧本")).toBeVisible();

  await page.goto("/post/sample-149");
  const comment = page.getByLabel("评论", { exact: true });
  await comment.fill("真好看");
  await button(page, "发送").click();
  await expect(page.getByText("评论发布失败，请重试")).toBeVisible();
  await expect(comment).toHaveValue("真好看");

  await page.goto("/profile");
  await page.getByRole("button", { name: /^昵称/ }).click();
  const name = inReach(page.getByLabel("昵称", { exact: true }));
  await name.fill("海边的灯");
  await button(page, "保存").click();
  await button(page, "确认").click();
  await expect(page.getByText("服务暂时不可用，请稍后重试")).toBeVisible();
  await expect(name).toHaveValue("海边的灯");
});

test("never reports content as missing when it couldn't be loaded", async ({ page }) => {
  await openApp(page);
  await answer(page, "POST", "**/api/v1/user/info/all", PAGE);
  await answer(page, "GET", "**/auth/v1/user", PAGE);
  await page.goto("/login");
  await signInBySms(page, newPhone());
  // The second text of each pair is what the page would claim about an account without data, so it
  // must not appear after a failed load.
  for (const [path, known] of [
    ["/profile", "个性签名"],
    ["/profile/thirdlink", "未绑定"],
  ] as const) {
    await page.goto(path);
    await expect(button(page, "重试")).toBeVisible();
    await expect(page.getByText(known)).toHaveCount(0);
  }
  // The loop ended on the third-party page, so the retry there now reaches the real server.
  await page.unrouteAll();
  await button(page, "重试").click();
  await expect(page.getByText("未绑定")).toHaveCount(2);
});

test("a pull loads a failed list again, though the failure under the finger goes", async ({
  page,
}) => {
  await openAsAuthor(page);
  await failOnce(page, "/api/v1/user/points/record", 400);
  await page.goto("/my/points");
  const retry = button(page, "重试");
  await expect(retry).toBeVisible();
  await settle(page);
  const { x, y } = (await retry.boundingBox())!;
  // The finger starts 5 pixels inside the button and moves down 90, from y + 5 to y + 95. It stays
  // down until the button has gone, so the pull has to outlive the element it began on.
  const lift = await press(
    page,
    [0, 30, 60, 90].map((down) => ({ x: x + 5, y: y + 5 + down })),
  );
  await expect(retry).toHaveCount(0);
  await lift();
  await expect(page.getByRole("listitem").first()).toBeVisible();

  // This time the list is already loaded when the pull fails.
  await failOnce(page, "/api/v1/user/points/record", 400);
  await settle(page);
  await drag(page, 300, 340, 380, 420);
  await expect(page.getByText(/^加载数据失败：/)).toBeVisible();
});
