/*
 * Types Chinese words through `compose`, which can leave a word unfinished, and checks what the
 * fields make of it. The first test covers the limit of the signature in the profile, and the
 * second the message field of the support chat.
 */
import { expect, test } from "@playwright/test";
import { button, compose, openAsNewcomer, settle } from "./person";

test("an unfinished Chinese word counts as text, but not towards the limit", async ({ page }) => {
  await openAsNewcomer(page);
  await page.goto("/profile");
  await page.getByRole("button", { name: /^个性签名/ }).click();
  await settle(page);

  const signature = page.getByLabel("签名", { exact: true });
  await signature.fill("灯".repeat(197));
  // Puts the caret at the start, so that a field that cut its end instead of the new word would
  // lose some of the 197.
  await signature.press("ControlOrMeta+Home");
  await compose(page, "hai bian");
  // The 8 letters make 205 characters, beyond the limit of 200, yet they stay while the word is
  // unfinished.
  await expect(signature).toHaveValue(`hai bian${"灯".repeat(197)}`);
  await compose(page, "海边的小城");
  await button(page, "保存").click();
  await expect(page.getByText("最多200个字")).toBeVisible();
  // Five new characters make 202, so the last two of the word go: 3 + 197 = 200.
  await expect(signature).toHaveValue(`海边的${"灯".repeat(197)}`);
  // A single undo must remove the word whole, although the field has shortened it.
  await signature.press("ControlOrMeta+z");
  await expect(signature).toHaveValue("灯".repeat(197));

  await signature.fill("住在");
  await compose(page, "海边");
  await button(page, "保存").click();
  await expect(page.getByText("签名已更新")).toBeVisible();
  await expect(page.getByRole("button", { name: /^个性签名/ })).toContainText("住在海边");
});

test("a message sent with an unfinished word leaves nothing in the field", async ({ page }) => {
  await openAsNewcomer(page);
  await page.goto("/support");
  const message = page.getByRole("textbox", { name: "消息" });
  await message.click();
  await compose(page, "zai ma");
  // In Safari, the Enter that finishes a word arrives like this.
  await message.dispatchEvent("keydown", { key: "Enter", keyCode: 229 });
  // That Enter belongs to the input method, so it must neither send the message nor change it.
  await expect(message).toHaveValue("zai ma");
  await button(page, "发送").click();
  await expect(page.getByRole("article").getByText("zai ma")).toBeVisible();
  await expect(message).toHaveValue("");
  // A new word shows that nothing of the sent one comes back with later typing.
  await compose(page, "在");
  await expect(message).toHaveValue("在");
});
