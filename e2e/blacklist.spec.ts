/*
 * Blocks the author of a sample post from its share menu, then takes the entry off the blacklist
 * in the privacy settings. The user signs in first, with a new phone number.
 */
import { expect, test } from "@playwright/test";
import { button, newPhone, openApp, settle, signInBySms } from "./person";

test("lists a blocked user on the blacklist, and removes them for good", async ({ page }) => {
  await openApp(page);
  await button(page, "消息").click();
  await signInBySms(page, newPhone());

  await page.goto("/post/sample-1");
  await button(page, "分享").click();
  await settle(page);
  await button(page, "拉黑").click();
  await button(page, "确定").click();
  await expect(page.getByText("已拉黑该用户")).toBeVisible();
  await settle(page);

  await page.goto("/privacySetting");
  await button(page, "黑名单").click();
  const takeOff = page.getByRole("button", { name: /^移出/ });
  await takeOff.click();
  await settle(page);
  // A cancelled removal must keep the entry, or the next click would find nothing.
  await button(page, "取消").click();
  await takeOff.click();
  await settle(page);
  await button(page, "确定").click();
  await expect(page.getByText("你还没有拉黑任何人")).toBeVisible();
  await settle(page);
  // The empty list must also hold when it is loaded anew.
  await page.reload();
  await expect(page.getByText("你还没有拉黑任何人")).toBeVisible();
});
