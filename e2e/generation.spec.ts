import { expect, type Route, test } from "@playwright/test";
import { button, newPhone, openApp, settle, signInBySms, withPoints } from "./person";

async function loseAnswer(route: Route): Promise<void> {
  await route.fetch();
  await route.abort();
}

test("a picture is paid once though the answer was lost, outlives a reload, is made again and gets published", async ({
  page,
}) => {
  await openApp(page);
  await button(page, "我的").click();
  await withPoints(page, () => signInBySms(page, newPhone()));
  await page.goto("/create/image-gen");
  await page.getByLabel("风格描述").fill("月光下的海");
  const generate = page.getByRole("button", { name: /^生成，需要\d+积分$/ });
  await expect(generate).toBeVisible();

  await page.route("**/api/v1/aimodel/image", loseAnswer, { times: 1 });
  await generate.click();
  await expect(page.getByText("无法连接服务器")).toBeVisible();
  await page.reload();
  await expect(page.getByLabel("风格描述")).toHaveValue("月光下的海");
  await generate.click();
  await expect(page.getByText("AI正在生成图片...")).toBeVisible();

  await page.reload();
  await expect(page.getByRole("button", { name: "查看大图 第1张" })).toBeVisible({
    timeout: 20_000,
  });
  await button(page, "重新生成").click();
  await generate.click();
  await expect(page.getByText("AI正在生成图片...")).toBeVisible();
  await settle(page);
  await expect(page.getByRole("button", { name: "查看大图 第1张" })).toBeVisible({
    timeout: 20_000,
  });
  await button(page, "立即发布").click();
  await expect(page.getByPlaceholder("请输入帖子标题...")).toHaveValue("AI生成作品分享");

  await page.goto("/my/assets");
  await expect(page.getByRole("button", { name: "月光下的海" })).toHaveCount(2);
});
