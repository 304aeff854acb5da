import { expect, type Locator, type Page, test } from "@playwright/test";
import {
  button,
  closeDevices,
  newDevice,
  newPhone,
  openApp,
  openAsNewcomer,
  settle,
  signInByPassword,
  signInBySms,
  smsCode,
} from "./person";

const PICTURE = "server/media/pictures/tulips.webp";

test.afterEach(closeDevices);

/**
 * Spreads two fingers, pauses, and moves them slightly before they lift. The last moves of both fingers have
 * the same timestamp.
 */
async function zoomIn(page: Page): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const start = Date.now() / 1000;
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", after: number, ...xs: number[]) =>
    session.send("Input.dispatchTouchEvent", {
      type,
      timestamp: start + after,
      touchPoints: xs.map((x, id) => ({ id, x, y: 400 })),
    });
  await touch("touchStart", 0, 150, 240);
  await touch("touchMove", 0.02, 90, 300);
  await touch("touchMove", 0.3, 91, 301);
  await touch("touchEnd", 0.31);
}

const isFilled = (picture: Locator) =>
  picture.evaluate(async (image: HTMLImageElement) => {
    await image.decode();
    const context = new OffscreenCanvas(1, 1).getContext("2d")!;
    context.drawImage(image, 0, 0, 1, 1);
    return context.getImageData(0, 0, 1, 1).data[3]! > 0;
  });

test("a new name and picture show at once on what the person has written", async ({ page }) => {
  await openAsNewcomer(page);
  const data = { content_type_list: ["IMAGE_SET"], page: 1, size: 1 };
  const posts = await page.request.post("/api/v1/newPost/tag/post/list", { data });
  await page.goto(`/post/${(await posts.json()).data.items[0].post_id}`);
  const words = `路过 ${Date.now()}`;
  await page.getByLabel("评论", { exact: true }).fill(words);
  await button(page, "发送").click();

  const comment = page.getByRole("article").filter({ hasText: words });
  await comment.getByLabel(/的主页$/).click();
  await button(page, "编辑主页").click();
  await page.getByRole("button", { name: /^昵称/ }).click();
  await page.getByLabel("昵称", { exact: true }).fill("海边的灯");
  await button(page, "保存").click();
  await expect(page.getByText("将改为“海边的灯”，7天内不能再改")).toBeVisible();
  await button(page, "确认").click();
  await settle(page);

  await page.getByLabel("更换头像").last().click();
  const album = page.waitForEvent("filechooser");
  await button(page, "重新选择").click();
  await (await album).setFiles(PICTURE);
  await expect(button(page, "完成")).toBeEnabled();
  await settle(page);
  await zoomIn(page);
  await button(page, "完成").click();
  await expect(page.getByText("头像已更新")).toBeVisible();
  await settle(page);

  for (let pages = 0; pages < 3; pages++) {
    await page.getByLabel("返回", { exact: true }).last().click();
    await settle(page);
  }
  await expect(comment).toContainText("海边的灯");
  expect(await isFilled(comment.getByRole("img", { name: "海边的灯" }))).toBe(true);
});

test(
  "a new password ends all logins, and so does deleting the account",
  { tag: "@own" },
  async ({ page, browser, baseURL }) => {
    const phone = newPhone();
    await openApp(page);
    await page.goto("/login");
    await signInBySms(page, phone);

    await page.goto("/account/security");
    await page.getByRole("button", { name: /^密码/ }).click();
    await page.getByLabel("请输入新密码", { exact: true }).fill("lighthouse7");
    await page.getByLabel("请再次输入新密码").fill("lighthouse7");
    await button(page, "发送验证码").click();
    await expect(page.getByText("验证码已发送")).toBeVisible();
    await page.getByLabel("请输入验证码").fill(await smsCode(page.request, phone));
    await button(page, "立即重置").click();
    await expect(page.getByText("密码重置成功，请重新登录")).toBeVisible();
    await button(page, "我的").click();
    await signInByPassword(page, phone, "lighthouse7");
    await expect(page).toHaveURL("/home");

    const elsewhere = await newDevice(browser, baseURL);
    await openApp(elsewhere);
    await elsewhere.goto("/login");
    await signInByPassword(elsewhere, phone, "lighthouse7");
    await expect(elsewhere).toHaveURL("/home");
    await elsewhere.goto("/profile");
    await elsewhere.getByRole("button", { name: /^个性签名/ }).click();
    await elsewhere.getByLabel("签名", { exact: true }).fill("写到一半");

    await page.goto("/account/delete");
    await button(page, "确认注销").click();
    await page.getByRole("dialog").getByRole("button", { name: "确认注销" }).click();
    await expect(page.getByText(/^注销申请已提交/)).toBeVisible();
    await expect(page).toHaveURL("/home");
    await expect(elsewhere).toHaveURL("/home", { timeout: 20_000 });
  },
);
