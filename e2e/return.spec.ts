/*
 * Signs in, then changes data through the API while the app is put away, and expects the open page
 * to show the change without a reload. The direct calls borrow the authorization header that the
 * page itself sends.
 */
import { expect, type Page, test } from "@playwright/test";
import { newPhone, openApp, putAway, signInBySms, takeUp } from "./person";

async function beAway(page: Page, work: () => Promise<unknown>): Promise<void> {
  await putAway(page);
  await work();
  await takeUp(page);
}

const CHEN = "10000000-0000-4000-8000-000000000002";

test("shows changes from another device when the user comes back to the app", async ({ page }) => {
  await openApp(page);
  await page.goto("/login");
  // Begins to wait before the sign-in, or the first request with the header could be missed.
  const signed = page.waitForRequest((request) => "authorization" in request.headers());
  await signInBySms(page, newPhone());
  const { authorization = "" } = (await signed).headers();

  // Page, API call, its data, and the text that must be absent before and present after.
  const deeds = [
    ["/profile", "user/update/info", { user_bio: "去了海边" }, "去了海边"],
    ["/follow-list", "user/followed", { be_user_id: CHEN, status: true }, "我的关注（1人）"],
    ["/script/list", "projects/", { title: "海边来信", genre: "悬疑" }, "海边来信"],
    ["/check-in", "user/checkin", {}, "今日已签到"],
  ] as const;
  for (const [location, call, data, text] of deeds) {
    await page.goto(location);
    // A first load still under way could pick up the change and hide a missing refresh.
    await page.waitForLoadState("networkidle");
    await expect(page.getByText(text)).toHaveCount(0);
    await beAway(page, async () => {
      const reply = await page.request.post(`/api/v1/${call}`, {
        headers: { authorization },
        data,
      });
      expect(reply.ok()).toBe(true);
    });
    await expect(page.getByText(text).first()).toBeVisible();
  }
});
