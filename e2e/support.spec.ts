/*
 * Saves the picture of the QR code from the feedback page, reads the link out of it and follows
 * that link. This proves the saved file itself, not just the picture on the screen.
 */
import { loadImage, createCanvas } from "@napi-rs/canvas";
import { expect, test } from "@playwright/test";
import { decodeQR } from "qr/decode.js";
import { button, openApp, settle, signInByPassword } from "./person";

/**
 * The decoder needs raw pixels, so the picture is first drawn on a canvas of its own size.
 */
async function linkInPicture(file: string): Promise<string> {
  const picture = await loadImage(file);
  const { width, height } = picture;
  const context = createCanvas(width, height).getContext("2d");
  context.drawImage(picture, 0, 0);
  return decodeQR(context.getImageData(0, 0, width, height));
}

test("the QR code on the feedback page can be saved, and opens the support chat", async ({
  page,
}) => {
  await openApp(page);
  await page.goto("/feedback");
  await button(page, "保存到相册").click({ button: "right" });
  const saving = page.waitForEvent("download");
  // The dialog has a button of the same name as the one on the page, hence the narrower search.
  await page.getByRole("dialog").getByRole("button", { name: "保存到相册" }).click();
  const link = await linkInPicture(await (await saving).path());
  await expect(page.getByText("已保存到相册")).toBeVisible();

  await settle(page);
  // The user is signed out here, so the link must survive the detour through the login.
  await page.goto(link);
  await signInByPassword(page, "13800000002", "nimbo2025");
  await expect(page).toHaveURL(/\/chat\//);
  await expect(page.getByRole("heading", { name: "官方客服" })).toBeVisible();
  // The second time, the user is already signed in.
  await page.goto(link);
  await expect(page).toHaveURL(/\/chat\//);
  await button(page, "返回").click();
  await expect(page.getByRole("heading", { name: "首页" })).toBeVisible();
});
