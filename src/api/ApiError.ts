import { isOutOfSpace } from "../kernel/isOutOfSpace";
import { isRecord } from "../kernel/RecordReader";

/** Show people the text from `messageOf`, since `message` may be technical English. */
export class ApiError extends Error {
  override readonly name = "ApiError";

  constructor(
    message: string,
    readonly status?: number,
    readonly reply?: unknown,
  ) {
    super(message);
  }
}

/** Usually the phone is offline, or a call timed out. */
export class NetworkError extends ApiError {}

/** The phone had no network, so the call wasn't even sent. */
export class OfflineError extends NetworkError {}

export const NOT_SENT = "操作失败，请检查网络";

/** Whether a change may have taken effect, since only its answer was lost. */
export const isLost = (failure: unknown): boolean =>
  failure instanceof NetworkError && !(failure instanceof OfflineError);

/** Its text says by itself what is known of a change. By default, that it may have taken effect. */
export class OutcomeError extends ApiError {
  constructor(text = "未能确认是否成功，请检查网络后重试") {
    super(text);
  }
}

/** Whether the same call may succeed later, because only the network or the server has trouble. */
export function isPassing(failure: unknown): boolean {
  if (failure instanceof NetworkError) return true;
  return failure instanceof ApiError && (failure.status ?? 0) >= 500;
}

/**
 * Whether the server seems to lack this call. A 404 can also mean that just the requested record is missing.
 */
export function isUnknownCall(failure: unknown): boolean {
  return failure instanceof ApiError && (failure.status === 404 || failure.status === 405);
}

/** Whether a call is refused because the caller's account is deleted. */
export const isOfDeleted = (reply: unknown): boolean =>
  isRecord(reply) && reply.error === "user_banned";

/** The first reason in Chinese that a refusal gives, or else its first one. */
export function errorText(reply: unknown): string {
  const reasons = reasonsIn(reply);
  return reasons.find(isChinese) ?? reasons[0] ?? "";
}

function reasonsIn(reply: unknown): string[] {
  if (typeof reply === "string") return [reply.trim()].filter(Boolean);
  if (!isRecord(reply)) return [];
  const { error_msg, error_message, message, detail, error, data } = reply;
  const isExplained = [error, detail].every((text) => typeof text === "string" && isChinese(text));
  const explained = isExplained ? `${error} (${detail})` : detail;
  return [error_msg, error_message, message, explained, error, data].flatMap(reasonsIn);
}

/** Whether a refusal contains these words, if only in a text that people aren't shown. */
export const refusesWith = (failure: unknown, words: RegExp): boolean =>
  failure instanceof ApiError &&
  [failure.message, ...reasonsIn(failure.reply)].some((text) => words.test(text));

export const isChinese = (text: string): boolean => /\p{Script=Han}/u.test(text);

/** A message without Chinese is too technical, so `otherwise` replaces it. */
export function messageOf(failure: unknown, otherwise = "请稍后重试"): string {
  if (isOutOfSpace(failure)) return "手机存储空间不足，请清理后重试";
  return failure instanceof Error && isChinese(failure.message) ? failure.message : otherwise;
}

export const outcomeIn = (failure: unknown): string | undefined =>
  failure instanceof OutcomeError ? failure.message : undefined;

export const explain = (failed: string, failure: unknown): string =>
  outcomeIn(failure) ?? `${failed}: ${messageOf(failure)}`;

/**
 * Whether the API says that the requested record, or the whole call, doesn't exist. A 404 without JSON may
 * come from a gateway, and proves nothing.
 */
export const isGone = (failure: unknown): boolean =>
  failure instanceof ApiError && failure.status === 404 && isRecord(failure.reply);

/** Turns "not found" into undefined, for calls that read. For deletions, there is `deleteSurely`. */
export function passIfGone(failure: unknown): undefined {
  if (!isGone(failure)) throw failure;
}
