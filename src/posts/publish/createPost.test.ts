/*
 * Checks how `createPost` takes the server's replies, with `fetch` replaced and a fake IndexedDB
 * for `GStorage`. An id alone counts as success, an error message wins over an id, and a reply
 * with neither gives the general failure.
 */
import "fake-indexeddb/auto";
import { beforeAll, expect, it, vi } from "vitest";
import { environment } from "../../api/environment";
import { decided } from "../../api/testDecision";
import { GStorage } from "../../storage/GStorage";
import { createPost } from "./createPost";

const post = { title: "海", description: "", mediaUrls: [], scope: 1, isAi: 1 } as const;
const refusal = { error_message: "标题含有敏感词" };

beforeAll(async () => {
  environment.apiRootUrl = "https://api.test";
  await GStorage.init();
});

it.each([
  [{ data: { post_id: 7 }, error_message: null }, "7"],
  [{ data: { post_id: 7 }, ...refusal }, refusal.error_message],
  [{ success: false, ...refusal }, refusal.error_message],
  [{ message: "操作成功", data: {} }, "创建帖子失败"],
])("takes %o for: %s", async (reply, outcome) => {
  vi.spyOn(globalThis, "fetch").mockResolvedValue(Response.json(reply));
  const created = createPost({ ...post, contentType: "IMAGE_SET" }, { once: decided() });
  // A failure becomes its message here, so that one comparison covers both outcomes.
  expect(await created.catch(({ message }) => message)).toBe(outcome);
});
