/*
 * Makes a face from two drawn photos inside the dialog of a character, takes one photo out again,
 * and casts the finished face in the role. The checks run from the upload to the stored picture
 * and end at the button of the role.
 */
import { expect, type Page, test } from "@playwright/test";
import { button, openSampleProduction } from "./person";

/**
 * The canvas hands its picture over as base64 because `evaluate` returns only serialisable values.
 * The part before the comma is the prefix of the data URL and is dropped.
 */
async function photo(page: Page, colour: string) {
  const base64 = await page.evaluate((fill) => {
    const canvas = document.createElement("canvas");
    [canvas.width, canvas.height] = [4000, 3000];
    const context = canvas.getContext("2d")!;
    context.fillStyle = fill;
    context.fillRect(0, 0, canvas.width, canvas.height);
    return canvas.toDataURL("image/jpeg").split(",")[1]!;
  }, colour);
  return { name: `${colour}.jpg`, mimeType: "image/jpeg", buffer: Buffer.from(base64, "base64") };
}

test("a character gets a face that is created in the same dialog", async ({ page }) => {
  await openSampleProduction(page);
  const role = page.getByRole("button", { name: "唐豆" });
  await role.click();
  await button(page, "上传人脸").click();

  const name = `阿宁${Date.now()}`;
  await page.getByLabel("名称 *").fill("临时");
  const photos = [await photo(page, "teal"), await photo(page, "gold")];
  // Listening starts before the click, or the event could be missed.
  const chooser = page.waitForEvent("filechooser");
  await button(page, "从相册选择").click();
  await (await chooser).setFiles(photos);
  await expect(page.getByRole("img", { name: /^图片\d已上传$/ })).toHaveCount(2);

  await button(page, "删除图片1").click();
  await button(page, "删除").click();
  await expect(page.getByText("图片 (1)")).toBeVisible();
  await page.getByLabel("名称 *").fill(name);
  await button(page, "完成").click();

  const face = page.getByRole("dialog").getByRole("button", { name });
  /** The width of the stored picture, not of the small copy that the list shows. */
  const width = () =>
    face.locator("img").evaluate(async (image: HTMLImageElement) => {
      const whole = new Image();
      whole.src = image.src.split("?")[0]!;
      await whole.decode();
      return whole.naturalWidth;
    });
  // The photos are 4000 wide, so 1024 shows that a scaled picture was stored.
  await expect.poll(width).toBe(1024);
  await face.click();
  await expect(role).toContainText(`${name} 饰`);
});
