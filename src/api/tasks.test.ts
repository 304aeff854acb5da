/*
 * Checks which text the error for a fruitless reply carries: the server's own reason if it gives
 * one, otherwise the caller's text. A message of success must not pass for a reason.
 */
import { expect, it } from "vitest";
import { emptyAnswer } from "./tasks";

const GOOD = { success: true, message: "操作成功" };

it.each([
  ["a good answer", { ...GOOD, data: {} }, "生成失败"],
  ["a good answer with a code", { code: 200, message: "操作成功", data: null }, "生成失败"],
  ["a good answer without a flag", { data: { message: "操作成功" } }, "生成失败"],
  ["a refusal inside a good answer", { ...GOOD, data: { error_msg: "积分不足" } }, "积分不足"],
  ["a refusal without a flag", { message: "内容违规" }, "内容违规"],
])("explains %s that brings nothing", (_, reply, message) => {
  expect(emptyAnswer(reply, "生成失败")).toMatchObject({ message, reply });
});
