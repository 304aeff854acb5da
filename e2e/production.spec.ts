import { expect, test } from "@playwright/test";
import { button, openSampleProduction, settle } from "./person";

const PATIENCE = { timeout: 200_000 };

test("a scene becomes a film, whatever is reloaded on the way, and is published", async ({
  page,
}) => {
  test.setTimeout(600_000);
  await openSampleProduction(page);

  await button(page, "场景分镜").click();
  const scene = page.getByRole("article").first();
  await scene.getByRole("button", { name: "生成分镜" }).click();
  await expect(scene.getByText("镜头1", { exact: true })).toBeVisible(PATIENCE);
  const shot = (number: number) =>
    scene.locator("section", { has: page.getByText(`镜头${number}`, { exact: true }) });
  await shot(1).getByRole("button", { name: "生成图片" }).click();
  await shot(2).getByRole("button", { name: "生成图片" }).click();
  await expect(shot(2).getByText("生成中...")).toBeVisible();
  await page.reload();
  await expect(shot(1).getByText("1 / 3")).toBeVisible(PATIENCE);
  await expect(shot(2).getByText("1 / 3")).toBeVisible(PATIENCE);

  await button(page, "生成视频").first().click();
  await button(page, "批量生成").click();
  await expect(page.getByText("0/2", { exact: true })).toBeVisible();
  await settle(page);
  await page.reload();
  await button(page, "播放分镜1").click(PATIENCE);
  await button(page, "播放分镜2").click(PATIENCE);
  await expect(page.locator("video")).toHaveCount(1);

  await button(page, "视频剪辑").click();
  await button(page, "拼接成单集").click();
  await expect(page.getByText(/个镜头还没有视频。$/)).toBeVisible();
  await button(page, "仍要拼接").click();
  await expect(button(page, "重新拼接")).toBeVisible(PATIENCE);

  await button(page, "生成视频").first().click();
  await expect(page.getByRole("heading", { name: /最终视频$/ })).toBeVisible();
  await expect(button(page, "播放分镜1")).toHaveCount(0);
  await button(page, "查看分镜").click();
  await expect(button(page, "播放分镜1")).toBeVisible();
  await page.getByRole("button", { name: /2 个分镜$/ }).click();
  await expect(button(page, "播放分镜1")).toHaveCount(0);

  await button(page, "发布").first().click();
  await button(page, "发布到平台").click();
  await expect(page.getByRole("heading", { name: "发布成功！" })).toBeVisible({ timeout: 30_000 });
});
