import { afterEach, expect, it, vi } from "vitest";
import { isPassing } from "./ApiError";
import { environment } from "./environment";
import { request, segment } from "./request";

environment.apiRootUrl = "https://api.test";
const fetched = vi.spyOn(globalThis, "fetch");
afterEach(() => fetched.mockReset());

it.each([
  ["the payload", 200, { success: true, data: [1] }, [1]],
  ["the whole reply when it has no payload", 200, { items: [] }, { items: [] }],
  ["an empty payload", 201, { data: "" }, ""],
  ["nothing", 204, undefined, ""],
])("gives %s", async (_, status, reply, payload) => {
  fetched.mockResolvedValue(new Response(reply && JSON.stringify(reply), { status }));
  expect(await request("GET", "/x")).toEqual(payload);
});

it.each([
  ["a refusal with a good status", 200, { success: false, message: " 积分不足 " }, "积分不足"],
  ["a refusal without a text", 200, { success: false }, "请求失败"],
  ["a status without a text", 502, "<html>", "服务暂时不可用，请稍后重试"],
  ["the first text there is", 400, { error_msg: " ", detail: "参数错误" }, "参数错误"],
])("fails with %s", async (_, status, reply, message) => {
  fetched.mockResolvedValue(new Response(JSON.stringify(reply), { status }));
  await expect(request("GET", "/x")).rejects.toMatchObject({ message, status });
});

it("takes an HTML page for a passing failure, even with status 200", async () => {
  fetched.mockResolvedValue(new Response("<html>维护中</html>"));
  const failure = await request("POST", "/x").catch((error: unknown) => error);
  expect(isPassing(failure)).toBe(true);
});

it.each([".", "..", "a/../b", "?x"])("keeps the id %s within its place in the path", (id) => {
  const { pathname, search } = new URL(`/posts/${segment(id)}/likes`, "https://api.test");
  expect([pathname.split("/").length, search]).toEqual([4, ""]);
});

it("sends no token over an unencrypted connection", async () => {
  environment.apiRootUrl = "http://api.test";
  await expect(request("GET", "/x")).rejects.toThrow("连接不安全");
  expect(fetched).not.toHaveBeenCalled();
  environment.apiRootUrl = "https://api.test";
});
