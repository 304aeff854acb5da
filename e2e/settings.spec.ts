import { expect, test } from "@playwright/test";
import { button, newPhone, openApp, settle, signInBySms } from "./person";

test("settings are kept, a change that fails is undone, and logging out ends the session", async ({
  page,
}) => {
  await openApp(page);
  await page.goto("/login");
  await signInBySms(page, newPhone());
  await button(page, "我的").click();
  await button(page, "设置").click();

  await button(page, "通知设置").click();
  const comments = page.getByRole("switch", { name: "评论" });
  await comments.uncheck();
  await page.reload();
  await expect(comments).not.toBeChecked();
  const fault = { path: "/api/v1/user/message/config/update", status: 500, times: 1 };
  await page.request.post("/dev/faults", { data: fault });
  await comments.click();
  await expect(page.getByText("保存失败，请重试")).toBeVisible();
  await expect(comments).not.toBeChecked();

  await page.goto("/setting");
  await settle(page);
  await button(page, "退出登录").click();
  await button(page, "确定退出").click();
  await expect(page).toHaveURL("/login");
  await page.goto("/setting");
  await expect(button(page, "登录")).toBeVisible();
  await expect(button(page, "退出登录")).toHaveCount(0);
});
