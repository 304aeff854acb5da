/*
 * Checks how replies become payloads, failures or plain success, with `fetch` replaced by a spy so
 * that nothing leaves the machine. Each test sets the next response and then calls the real
 * request functions. The tests share the spy and `environment.apiRootUrl`, so both have to be put
 * back after use.
 */
import { afterEach, expect, it, vi } from "vitest";
import { isPassing } from "./ApiError";
import { environment } from "./environment";
import { lacksPoints } from "./lacksPoints";
import { perform, request, requestReply, segment } from "./request";

environment.apiRootUrl = "https://api.test";
const fetched = vi.spyOn(globalThis, "fetch");
// Clears the recorded calls too, on which the last test's check that `fetch` was never called
// depends.
afterEach(() => fetched.mockReset());

it.each([
  ["the payload", 200, { success: true, data: [1] }, [1]],
  ["the whole reply when it has no payload", 200, { items: [] }, { items: [] }],
  ["an empty payload", 201, { data: "" }, ""],
  ["nothing", 204, undefined, ""],
])("gives %s", async (_, status, reply, payload) => {
  // A 204 response must not have a body, or the constructor throws; `reply &&` leaves it undefined
  // there.
  fetched.mockResolvedValue(new Response(reply && JSON.stringify(reply), { status }));
  expect(await request("GET", "/x")).toEqual(payload);
});

// The expected message depends on the status as well as the text. "Bad Gateway" with 502 is
// neither a record nor Chinese, so the general text replaces it, while a bare text with 409 is
// shown as it is. A page counts as no reply at all, which leaves only the status to name.
it.each([
  ["a refusal with a good status", 200, { success: false, message: " 积分不足 " }, "积分不足"],
  ["a refusal without a text", 200, { success: false }, "请求失败"],
  ["the first text there is", 400, { error_msg: " ", detail: "参数错误" }, "参数错误"],
  ["the Chinese text", 400, { message: "Bad Request", error: "剧本过长" }, "剧本过长"],
  ["a text that only code reads", 400, { message: "already owned" }, "already owned"],
  ["both texts", 400, { error: "剧本过长", detail: "最多 5 万字" }, "剧本过长 (最多 5 万字)"],
  ["a text inside the payload", 422, { data: { detail: "昵称已被使用" } }, "昵称已被使用"],
  ["a bare text", 409, "今日已签到", "今日已签到"],
  ["a status without a text", 400, "<html>", "请求失败: 400"],
  ["a gateway's page", 502, "<html>", "服务暂时不可用，请稍后重试"],
  ["a gateway's text", 502, "Bad Gateway", "服务暂时不可用，请稍后重试"],
])("fails with %s", async (_, status, reply, message) => {
  const body = typeof reply === "string" ? reply : JSON.stringify(reply);
  fetched.mockResolvedValue(new Response(body, { status }));
  await expect(request("GET", "/x")).rejects.toMatchObject({ message, status });
});

// The message is the same in each row, so only `error` can tell them apart, and "insufficient"
// alone must not be enough.
it.each([
  [{ error: "insufficient balance", message: "生成失败" }, true],
  [{ error: "insufficient_scope", message: "生成失败" }, false],
  [{ error: "insufficient_permissions", message: "生成失败" }, false],
])("finds in %j whether points are lacking: %s", async (reply, isSo) => {
  fetched.mockResolvedValue(Response.json(reply, { status: 403 }));
  const failure = await request("POST", "/x").catch((error: unknown) => error);
  expect(lacksPoints(failure)).toBe(isSo);
});

// A page is read as undefined, which fails even for `perform`. Bare text, quoted as JSON or not,
// fails only where `takesText` isn't set.
it.each([
  ["<html>维护中</html>", request],
  ["<html>维护中</html>", perform],
  ["系统维护中", request],
  ['"系统维护中"', request],
])("takes %s for a passing failure, even with status 200", async (text, call) => {
  fetched.mockResolvedValue(new Response(text));
  const failure = await call("POST", "/x").catch((error: unknown) => error);
  expect(isPassing(failure)).toBe(true);
});

// `perform` sets `takesText`, and an empty answer is read as "", not as undefined, so it passes
// too.
it.each(["ok", '"ok"', "true", ""])(
  "counts a deed as done that is answered with %j",
  async (text) => {
    fetched.mockResolvedValue(new Response(text));
    await expect(perform("POST", "/x")).resolves.toBeUndefined();
  },
);

it("gives a bare text to calls that take one", async () => {
  fetched.mockResolvedValue(new Response("a.b.c"));
  expect(await requestReply("POST", "/x", { takesText: true })).toBe("a.b.c");
});

// URL parsing would drop "." and let ".." swallow "posts". Kept whole, the path splits into four
// parts: "", "posts", the id and "likes".
it.each([".", "..", "a/../b", "?x"])("keeps the id %s within its place in the path", (id) => {
  const { pathname, search } = new URL(`/posts/${segment(id)}/likes`, "https://api.test");
  expect([pathname.split("/").length, search]).toEqual([4, ""]);
});

// The address is checked before `fetch` is reached, so the call fails with nothing sent.
it("sends no token over an unencrypted connection", async () => {
  environment.apiRootUrl = "http://api.test";
  await expect(request("GET", "/x")).rejects.toThrow("连接不安全");
  expect(fetched).not.toHaveBeenCalled();
  environment.apiRootUrl = "https://api.test";
});
