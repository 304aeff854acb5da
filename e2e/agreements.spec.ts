/*
 * Follows a newcomer to the legal texts and back: without a network, by a direct address, and
 * through links inside the policy. The policy is in an iframe, so its headings and links are
 * looked up through policyIn, while 返回 belongs to the page around it.
 */
import { expect, type Page, test } from "@playwright/test";
import { button, settle } from "./person";

test.use({ serviceWorkers: "allow" });

const policyIn = (page: Page) => page.frameLocator("iframe[title=隐私政策]");

test("shows the terms to a newcomer without a network", async ({ page, context }) => {
  await page.goto("/");
  // The worker must be active before the network goes, since the texts can then come only from
  // what the device holds.
  await page.evaluate(() => navigator.serviceWorker.ready);
  await context.setOffline(true);

  await button(page, "《隐私政策》").click();
  await expect(policyIn(page).getByRole("heading", { name: "澜朵隐私政策" })).toBeVisible();
  await expect(page.getByRole("progressbar")).toHaveCount(0);
  await settle(page);
  await button(page, "返回").click();

  await button(page, "《用户协议》").click();
  await expect(page.getByRole("heading", { name: "十七、其他" })).toBeAttached();
  await settle(page);
  await button(page, "返回").click();
  await expect(button(page, "同意")).toBeVisible();
});

test("lets a newcomer read the terms in peace, and asks on the way into the app", async ({
  page,
}) => {
  await page.goto("/user_agreement");
  await expect(page.getByRole("heading", { name: "一、导言" })).toBeVisible();
  // Gives a late dialog time to open, since a count of zero would otherwise pass at once.
  await page.waitForTimeout(700);
  await expect(page.getByRole("dialog")).toHaveCount(0);
  await button(page, "返回").click();
  await expect(button(page, "同意")).toBeVisible();
});

test("goes back inside the policy before it leaves, and never to a foreign page", async ({
  page,
  baseURL,
}) => {
  const shown = () => page.frames().at(-1)!.url();
  const policy = `${baseURL}/nimboMobile/#/privarycontent`;
  await page.goto("/about");
  await button(page, "同意").click();
  await settle(page);
  await page.goto("/nimboMobile/#/privarycontent");
  await expect(page).toHaveURL("/privacy_policy");
  const link = policyIn(page).getByRole("link", { name: "九、注销账号" });

  await link.click();
  await expect(policyIn(page).getByRole("heading", { name: "九、注销账号" })).toBeInViewport();
  // The second click mustn't leave the policy: the pair undoes just the one step to the heading.
  await button(page, "返回").dblclick();
  await expect.poll(shown).toBe(policy);
  await expect(page).toHaveURL("/privacy_policy");

  await link.click();
  await expect.poll(shown).not.toBe(policy);
  // The browser's own way back has to undo the step inside the frame too.
  await page.evaluate(() => history.back());
  await expect.poll(shown).toBe(policy);

  // Clicks on such addresses have to lead nowhere, so the link stays and the frame keeps its
  // address.
  for (const address of ["https://example.com/", "data:text/html,hello"]) {
    await link.evaluate((element, href) => element.setAttribute("href", href), address);
    await link.click();
  }
  await expect(link).toBeVisible();
  expect(shown()).toBe(policy);

  await button(page, "返回").click();
  await expect(page).toHaveURL("/");
});
