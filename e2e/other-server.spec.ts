/*
 * Takes one story from a chat message to a published film, against a server that is started for
 * the test with other settings. The `baseURL` fixture runs that server, and the pages and the
 * second device both use its address. On the way one answer is lost on purpose, and at the end the
 * second device must show the same script as the first.
 */
import { resolve } from "node:path";
import { test as base, expect, type Page } from "@playwright/test";
import { createServer } from "../server/createServer";
import {
  button,
  closeDevices,
  newDevice,
  openAsAuthor,
  reloadWithoutRoutes,
  settle,
} from "./person";

/**
 * For the steps that wait for something to be generated, which can outlast the usual limit of an
 * expectation.
 */
const PATIENCE = { timeout: 200_000 };

const test = base.extend({
  // oxlint-disable-next-line no-empty-pattern -- The runner reads from the pattern what a fixture needs.
  async baseURL({}, provide) {
    const server = createServer({ hasOwnCalls: false, thinkingMs: 0, webRoot: resolve("dist") });
    // `provide` returns only when the test is over, so the server lives exactly as long as the
    // test needs it. Port 0 gives it a free port.
    await provide(await server.listen({ host: "127.0.0.1", port: 0 }));
    await server.close();
  },
});

test.afterEach(closeDevices);

const cardOn = (page: Page) => page.getByRole("article").filter({ hasText: "旧信" });

async function openScripts(page: Page): Promise<void> {
  await openAsAuthor(page);
  await page.goto("/script/list");
}

test("with a server that takes scripts only record by record, an idea becomes a film", async ({
  page,
  browser,
  baseURL,
}) => {
  // Several waits may take up to 200 seconds each, so the limit for the whole test has to be far
  // above one of them.
  test.setTimeout(600_000);
  await openScripts(page);
  await button(page, "创建剧本").click();
  await page.getByLabel("消息", { exact: true }).fill("写一部3集的悬疑短剧《旧信》");
  await button(page, "发送").click();
  await expect(page.getByText("首次生成，已自动保存", { exact: true })).toBeVisible();

  await button(page, "剧本").click();
  await button(page, "分集 3").click();
  await button(page, "编辑剧本").click();
  await button(page, "添加分集").click();
  // This title is looked for on the other device at the end.
  await page.getByLabel("分集标题").first().fill("二十年前的信");
  await page.route(
    "**/api/v1/episodes/",
    async (route) => {
      // The server stores the episode, but the app sees a failure and can't ask about it, as the
      // project requests are cut off first. With `times: 1` the episodes sent later pass.
      await route.fetch();
      await page.route("**/api/v1/projects/**", (next) => next.abort());
      await route.abort();
    },
    { times: 1 },
  );
  await button(page, "确认保存").click();
  await expect(page.getByText("部分内容已同步到后端（1/4）")).toBeVisible();
  await settle(page);
  // The route on the project requests belongs to the page and would outlast an ordinary reload.
  await reloadWithoutRoutes(page);

  await button(page, "剧本").click();
  await button(page, "分集 4").click();
  await button(page, "生成多集").click();
  await button(page, "开始批量生成").click();
  await expect(page.getByText(/^批量生成完成/).first()).toBeAttached(PATIENCE);

  await button(page, "后期制作").last().click();
  await button(page, "场景分镜").click();
  const scene = page.getByRole("article").first();
  await scene.getByRole("button", { name: "生成分镜" }).click();
  for (const name of ["镜头1", "镜头2"]) {
    // The exact match keeps `镜头1` from also finding a name such as `镜头10`.
    const shot = scene.locator("section", { has: page.getByText(name, { exact: true }) });
    await shot.getByRole("button", { name: "生成图片" }).click();
    // Waits for each picture before the next one is ordered.
    await expect(shot.getByText("1 / 3")).toBeVisible(PATIENCE);
  }
  await button(page, "生成视频").first().click();
  await button(page, "批量生成").click();
  await expect(button(page, "播放分镜2")).toBeVisible(PATIENCE);
  await button(page, "视频剪辑").click();
  await button(page, "拼接成单集").click();
  await button(page, "仍要拼接").click();
  await expect(button(page, "重新拼接")).toBeVisible(PATIENCE);
  await button(page, "发布").last().click();
  await button(page, "发布到平台").click();
  await expect(page.getByRole("heading", { name: "发布成功！" })).toBeVisible(PATIENCE);

  await settle(page);
  await page.goto("/script/list");
  const other = await newDevice(browser, baseURL);
  await openScripts(other);
  const card = cardOn(page);
  // Three episodes were asked for and one was added by hand. If the episode with the lost answer
  // had been saved twice, there would be 5.
  await expect(card).toContainText("4集");
  await expect(cardOn(other).getByRole("list")).toHaveText(
    (await card.getByRole("list").textContent())!,
  );
  await other.getByText("旧信").first().click();
  await button(other, "后期制作").click();
  await button(other, "视频剪辑").click();
  // This device has taken no part in the work, so title and clip must come from the server.
  await expect(button(other, "播放二十年前的信")).toBeVisible();
});
