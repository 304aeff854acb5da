/*
 * Checks what `deleteSurely` makes of a removal that always fails: whether it gives a result or
 * throws depends on the kind of failure and on what the look afterwards finds.
 */
import { expect, it } from "vitest";
import { ApiError, NetworkError, OutcomeError } from "./ApiError";
import { deleteSurely } from "./deleteSurely";

const LOST = new NetworkError("无法连接服务器，请检查网络");
const MISSING = new ApiError("素材不存在", 404, {});
/**
 * Has the same status as `MISSING` but no reply, so the 404 can't count as word that the thing is
 * gone.
 */
const GATEWAY = new ApiError("请求失败: 404", 404);
const REFUSED = new ApiError("你没有权限做这件事", 403, {});

it.each([
  ["gone although its answers were lost", LOST, async () => false, true],
  ["gone before", MISSING, async () => false, false],
])("counts a thing as deleted that is %s", async (_, failure, look, wasThere) => {
  expect(await deleteSurely(() => Promise.reject(failure), look)).toBe(wasThere);
});

it.each([
  ["that is still there", MISSING, async () => true, MISSING],
  ["that is still there after lost answers", LOST, async () => true, LOST],
  ["that a gateway doesn't know", GATEWAY, async () => false, GATEWAY],
  ["that was refused", REFUSED, async () => false, REFUSED],
  ["that nobody can look for", LOST, () => Promise.reject(LOST), new OutcomeError()],
])("fails for a thing %s", async (_, failure, look, told) => {
  await expect(deleteSurely(() => Promise.reject(failure), look)).rejects.toEqual(told);
});
