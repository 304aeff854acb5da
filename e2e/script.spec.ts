/*
 * Follows a script through its life: written by the assistant from an idea, edited, saved during a
 * network failure, exported and deleted. Most tests sign in or open a sample first and then work
 * through the visible buttons and fields. Reloads and blocked routes in between show what has
 * really been stored.
 */
import { readFile } from "node:fs/promises";
import { expect, test } from "@playwright/test";
import {
  button,
  newPhone,
  openApp,
  openAsNewcomer,
  openSampleScript,
  settle,
  signInBySms,
} from "./person";

test(
  "an idea becomes a script, is changed by hand, and is saved whole though the network fails",
  { tag: "@own" },
  async ({ page }) => {
    await openApp(page);
    await button(page, "我的").click();
    await signInBySms(page, newPhone());
    await page.goto("/script/list");
    await button(page, "创建剧本").click();

    await page.getByPlaceholder("描述你的剧本创意...").fill("写一部3集的悬疑短剧《旧信》");
    await button(page, "发送").click();
    await expect(page.getByText("首次生成，已自动保存", { exact: true })).toBeVisible({
      timeout: 15_000,
    });
    // After a reload, the script can no longer come from the memory of the page.
    await page.reload();

    await button(page, "剧本").click();
    await button(page, "分集 3").click();
    await button(page, "编辑剧本").click();
    await page.getByLabel("分集标题").first().fill("二十年前的信");
    await button(page, "取消编辑").click();
    // Going back to editing must keep the new title, which is checked once an episode has been
    // added.
    await button(page, "继续编辑").click();
    await button(page, "添加分集").click();
    await expect(page.getByLabel("分集标题").first()).toHaveValue("二十年前的信");

    // Blocks the saving only now, after the script was generated, so that leaving the editor has
    // to fall back on the local copy.
    await page.route("**/api/v1/projects/*/script", (route) => route.abort());
    await button(page, "返回").last().click();
    await button(page, "保存并退出").click();
    await expect(page.getByText("剧本已保存到本地（后端同步失败）")).toBeVisible();
    await expect(page.getByText("有修改未同步")).toBeVisible();
    await page.unrouteAll();
    // The app tries again by itself.
    await expect(page.getByText("有修改未同步")).toBeHidden({ timeout: 15_000 });
    await settle(page);
    // The three episodes asked for and the one added by hand.
    await expect(page.getByRole("article")).toContainText("4集");

    await button(page, "编辑剧本").click();
    await button(page, "剧本").click();
    await button(page, "分集 4").click();
    await expect(page.getByText("二十年前的信")).toBeVisible();
  },
);

test("opening a new script without writing saves nothing, and a script that has only a chat can be deleted", async ({
  page,
}) => {
  await openApp(page);
  await button(page, "我的").click();
  await signInBySms(page, newPhone());
  await page.goto("/script/list");
  await button(page, "创建剧本").click();
  await settle(page);
  await button(page, "返回").last().click();
  await settle(page);
  await button(page, "创建剧本").click();
  await expect(page.getByLabel("消息", { exact: true })).toBeVisible();
  // The script page must open again at the same address, even with nothing written yet.
  await page.reload();

  await page.getByLabel("消息", { exact: true }).fill("演示失败");
  await button(page, "发送").click();
  await expect(button(page, "重试")).toBeVisible({ timeout: 15_000 });
  await page.goto("/script/list");
  // The script page was opened twice but written in once, so exactly one entry may exist.
  await expect(page.getByRole("article")).toHaveCount(1);
  await button(page, "编辑剧本").click();
  await button(page, "更多").click();
  await button(page, "删除剧本").click();
  await button(page, "删除").click();
  await expect(page.getByText(/^还没有剧本项目/)).toBeVisible();
});

test("a script is exported as a PDF with the Chinese characters embedded", async ({ page }) => {
  await openSampleScript(page);
  await button(page, "更多").click();
  await button(page, "导出剧本").click();
  // Waits from before the click, or a quick download could be missed.
  const download = page.waitForEvent("download");
  await button(page, "导出为PDF").click();

  const file = await download;
  expect(file.suggestedFilename()).toMatch(/^.+_\d+\.pdf$/);
  // Latin-1 turns each byte into one character, so the binary file can be searched as text.
  const content = await readFile(await file.path(), "latin1");
  expect(content).toMatch(/^%PDF/);
  // In a PDF, an embedded subset of a font has a tag and a plus sign before its name.
  expect(content).toContain("+NotoSansHans-Regular");
  await expect(page.getByText("剧本已导出为PDF文件")).toBeVisible();
});

test("the assistant's whole answer is read out, and undoing it keeps the focus", async ({
  page,
}) => {
  await openAsNewcomer(page);
  await page.goto("/director/script-creation");
  const message = page.getByLabel("消息", { exact: true });
  await message.fill("写一部3集的悬疑短剧《旧信》");
  await button(page, "发送").click();
  const spoken = page.getByRole("region", { name: "对话" }).getByRole("status").last();
  // The s flag lets the dot match line breaks, so one status must hold the answer from its
  // overview to the closing note.
  await expect(spoken).toHaveText(/内容概览：.+首次生成，已自动保存$/s);
  // Undo and redo take each other's place. Keyboard users would lose their position if the focus
  // went with the button just pressed.
  for (const [name, next] of [
    ["撤销", "恢复"],
    ["恢复", "撤销"],
  ] as const) {
    await button(page, name).press("Enter");
    await expect(button(page, next)).toBeFocused();
    await expect(spoken).toHaveText(`已${name}刚才的修改`);
  }
});
