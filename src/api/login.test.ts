/*
 * Feeds a canned reply to `loginWithPassword` and compares the token or the error message that
 * comes out.
 */
import { expect, it, vi } from "vitest";
import { loginWithPassword } from "./login";
import { useTestServer } from "./testServer";

useTestServer();

it.each([
  ["a bare token", "a.b-c_d=", "a.b-c_d="],
  ["a proxy's message", "系统维护中", new Error("系统维护中")],
  [
    "a success without a token",
    '{"success":true,"message":"登录成功"}',
    new Error("响应格式错误：未找到 token"),
  ],
])("reads %s", async (_, reply, outcome) => {
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(new Response(reply));
  const login = loginWithPassword("13800000001", "secret");
  // Puts the message into a plain `Error`, so that the class of the failure plays no part in the
  // comparison.
  expect(await login.catch(({ message }) => new Error(message))).toEqual(outcome);
});
