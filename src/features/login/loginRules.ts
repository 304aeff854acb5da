/*
 * Holds the checks and texts shared by phone login and sign-up. The problem functions return the
 * text to show, or undefined if the value passes. They don't clean their input, so typed text goes
 * through normalizePhone, phoneDigits or codeDigits first.
 */
import { ApiError, NetworkError } from "../../api/ApiError";
import { PasswordRule } from "../../ui/PasswordRule";

/**
 * The digits allowed in third place depend on the second: 145 passes, 144 doesn't. Spaces and
 * country prefixes fail.
 */
const MAINLAND_MOBILE = /^1(3\d|4[5-9]|5[0-35-9]|6[2567]|7[0-8]|8\d|9[0-35-9])\d{8}$/;
const PHONE_DIGITS = 11;
export const CODE_DIGITS = 6;
export const PASSWORD_RULE = "密码至少8位，需包含字母和数字";

const passwordRule = new PasswordRule();

export function normalizePhone(text: string): string {
  return text.replaceAll(/\s|-/g, "");
}

/**
 * The prefix must go before the cut to 11 digits, or +8613800138000 would end up as 86138001380.
 */
export function phoneDigits(text: string): string {
  const national = text.replace(/^\s*(\+|00)\s*86/, "");
  return digits(national).slice(0, PHONE_DIGITS);
}

export function codeDigits(text: string): string {
  return digits(text).slice(0, CODE_DIGITS);
}

function digits(text: string): string {
  return text.replaceAll(/\D/g, "");
}

export function phoneProblem(phone: string): string | undefined {
  return MAINLAND_MOBILE.test(phone) ? undefined : "请输入正确的手机号格式";
}

/**
 * Checks the length alone; keeping other characters out is up to codeDigits.
 */
export function codeProblem(code: string): string | undefined {
  return code.length === CODE_DIGITS ? undefined : "请输入6位验证码";
}

export const passwordProblem = (password: string) =>
  passwordRule.problemWith(password, PASSWORD_RULE);

/**
 * Reports one problem at a time, and a mismatch only once the password itself passes.
 */
export function newPasswordProblem(password: string, confirmation: string): string | undefined {
  if (!password) return "请输入密码";
  const isConfirmed = password === confirmation;
  return passwordProblem(password) ?? (isConfirmed ? undefined : "两次密码输入不一致");
}

const SMS_REFUSALS: Record<number, string> = {
  422: "手机号格式不支持或功能未配置",
  429: "发送过于频繁，请稍后再试",
};

export function smsFailureText(failure: unknown): string {
  if (failure instanceof NetworkError) return failure.message;
  // Without a status the lookup uses 0, which has no entry, and the general text applies.
  const status = failure instanceof ApiError ? failure.status : undefined;
  return SMS_REFUSALS[status ?? 0] ?? "发送验证码失败，请稍后重试";
}

export const isCodeVoid = (failure: unknown) => isRefusedFor("otp_expired", failure);

export const isPhoneTaken = (failure: unknown) => isRefusedFor("phone_exists", failure);

/**
 * The reason may stand in either place but must match exactly. A null or undefined failure would
 * throw here.
 */
function isRefusedFor(reason: string, failure: unknown): boolean {
  const { code, reply } = failure as { code?: unknown; reply?: { error?: unknown } };
  return [code, reply?.error].includes(reason);
}
