import { beforeEach, expect, it } from "vitest";
import { isAlreadyOwned } from "./isAlreadyOwned";
import {
  createScript,
  type CreateScriptRequest,
  deleteScript,
  downloadScript,
  fetchScriptDetail,
  fetchScripts,
  purchaseScript,
} from "./scriptMarket";
import { session } from "./Session";
import { useTestServer } from "./testServer";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn(0));

const scriptData = {
  characters: [{ name: "小渔", role: "主角", secret: "她早就知道" }],
  episodes: [{ title: "第十封信", description: "只有一张船票", scenes: [{ id: "1" }] }],
};
let lastKey = 0;
function publish(changes: Partial<CreateScriptRequest> = {}) {
  const script = { title: "灯塔", genre: "爱情", description: "海边的故事", scriptData };
  const offer = { tags: ["书信"], isPublic: true, price: 0 };
  return createScript({ ...script, ...offer, ...changes }, `script-${++lastKey}`);
}

it("shows strangers a preview, and buyers the whole script for good", async () => {
  const { id } = await publish();
  expect((await fetchScriptDetail(id)).scriptData).toMatchObject(scriptData);

  await server.signIn(1);
  const preview = {
    characters: [{ name: "小渔", role: "主角" }],
    first_episode: { title: "第十封信", scene_count: 1, preview: "只有一张船票" },
  };
  expect(await fetchScriptDetail(id)).toMatchObject({ isPurchased: false, episodeCount: 1 });
  expect((await fetchScriptDetail(id)).scriptData).toEqual(preview);
  await expect(downloadScript(id)).rejects.toThrow("购买后才能导入剧本");
  await expect(deleteScript(id)).rejects.toThrow("只能修改自己的内容");

  const order = await purchaseScript(id, "alipay", "first");
  expect(order).toMatchObject({ scriptId: id, amount: 0, status: "completed" });
  // The reply was lost, and the app asks again.
  expect(await purchaseScript(id, "alipay", "first")).toEqual(order);
  expect(await purchaseScript(id, "alipay", "second").catch(isAlreadyOwned)).toBe(true);

  await server.signIn(0);
  await deleteScript(id);
  await server.signIn(1);
  expect((await fetchScriptDetail(id)).isPurchased).toBe(true);
  expect((await downloadScript(id)).scriptData).toEqual(scriptData);
  await server.signIn(2);
  await expect(fetchScriptDetail(id)).rejects.toThrow("内容不存在或已下架");
});

it("sells nothing to whoever can't pay", async () => {
  const { id } = await publish({ price: 99_999.5 });
  await server.signIn(1);
  await expect(purchaseScript(id, "wechat", "dear")).rejects.toThrow("积分不足");
  await expect(downloadScript(id)).rejects.toThrow("购买后才能导入剧本");
});

it("lists what is public, by genre and newest first", async () => {
  const older = await publish({ genre: "恐怖" });
  const newer = await publish({ genre: "恐怖" });
  const hidden = await publish({ genre: "恐怖", isPublic: false });
  await session.logout();
  const { items, hasMore } = await fetchScripts(1, "恐怖");
  expect(items.map(({ id }) => id)).toEqual([newer.id, older.id]);
  expect(hasMore).toBe(false);
  expect((await fetchScripts(1, "全部")).items.length).toBeGreaterThan(items.length);
  await expect(fetchScriptDetail(hidden.id)).rejects.toThrow("内容不存在或已下架");
});
