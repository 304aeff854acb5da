/*
 * Checks the login rules with tables of inputs and the texts people get to see. Phone numbers also
 * run through the server's parser, so that a change on one side alone fails here.
 */
import { expect, it } from "vitest";
import { parsePhone } from "../../../server/people/phone";
import { ApiError, NetworkError, messageOf } from "../../api/ApiError";
import {
  newPasswordProblem,
  normalizePhone,
  phoneDigits,
  phoneProblem,
  smsFailureText,
} from "./loginRules";

// The refused numbers cover an unassigned prefix, such as 144, and lengths of 10, 12 and 0 digits.
it.each([
  ["13800138000", true],
  ["138 0013-8000", true],
  ["19912345678", true],
  ["12800138000", false],
  ["14400138000", false],
  ["19400138000", false],
  ["1380013800", false],
  ["138001380001", false],
  ["", false],
])("the app and the server agree on whether %j is a mobile number: %s", (text, isValid) => {
  expect(phoneProblem(normalizePhone(text)) === undefined).toBe(isValid);
  expect(parsePhone(text) !== undefined).toBe(isValid);
});

// The extension's 9 would be a twelfth digit and is cut off. In "861" the 86 stays, as no + or 00
// marks it as a country prefix.
it.each([
  ["+86 138 0013 8000", "13800138000"],
  ["008613800138000", "13800138000"],
  ["138-0013-8000 转 9", "13800138000"],
  ["861", "861"],
])("a phone field turns %j into %j", (typed, kept) => {
  expect(phoneDigits(typed)).toBe(kept);
});

// The 36 characters of the third case exceed the limit of 32. Apart from the mismatch case both
// entries are equal, so the password itself causes the problem.
it.each([
  ["", "", "请输入密码"],
  ["abcdefgh", "abcdefgh", "密码至少8位，需包含字母和数字"],
  ["a1".repeat(18), "a1".repeat(18), "密码最多32位"],
  ["story2025", "story2026", "两次密码输入不一致"],
  ["story2025", "story2025", undefined],
])("a new password %j, confirmed as %j: %s", (password, confirmation, problem) => {
  expect(newPasswordProblem(password, confirmation)).toBe(problem);
});

// The first message mentions 429 but has status 422: the status must decide, not the text.
it.each([
  [new ApiError("号码 429 有误", 422), "手机号格式不支持或功能未配置"],
  [new ApiError("", 429), "发送过于频繁，请稍后再试"],
  [new ApiError("内部错误", 500), "发送验证码失败，请稍后重试"],
  [new NetworkError("无法连接服务器，请检查网络"), "无法连接服务器，请检查网络"],
])("explains why a code couldn't be sent, case %#", (failure, text) => {
  expect(smsFailureText(failure)).toBe(text);
});

it("shows messages that are written for people, but no technical ones", () => {
  expect(messageOf(new Error("登录已失效"), "登录失败")).toBe("登录已失效");
  expect(messageOf(new TypeError("Failed to fetch"), "登录失败")).toBe("登录失败");
  const full = new DOMException("The quota has been exceeded.", "QuotaExceededError");
  expect(messageOf(full, "登录失败")).toBe("手机存储空间不足，请清理后重试");
});
