import { isRecord } from "../kernel/RecordReader";

/** A call that failed. The message is for the person who reads it. */
export class ApiError extends Error {
  override readonly name = "ApiError";

  constructor(
    message: string,
    /** The HTTP status, when the server answered. */
    readonly status?: number,
    readonly reply?: unknown,
  ) {
    super(message);
  }
}

/** No server answered, and the message says so. */
export class NetworkError extends ApiError {}

/** An answer was lost, and nobody could be asked whether the deed has counted. */
export class UnclearError extends ApiError {
  constructor() {
    super("未能确认是否成功，请检查网络后重试");
  }
}

/** The line or the server has trouble, and the same call may succeed later. */
export function isPassing(failure: unknown): boolean {
  return failure instanceof NetworkError || (failure instanceof ApiError && isTrouble(failure));
}

const isTrouble = ({ status = 0 }: ApiError) => status >= 500;

/** How a server answers a call that it doesn't have. One that has it may mean a missing thing by 404. */
export function isUnknownCall(failure: unknown): boolean {
  return failure instanceof ApiError && (failure.status === 404 || failure.status === 405);
}

/** Whether a call is refused because the caller's account is deleted. */
export const isOfDeleted = (reply: unknown): boolean =>
  isRecord(reply) && reply.error === "user_banned";

/** The first text with something in it that a reply gives under its usual keys. */
export function errorText(reply: unknown): string {
  if (!isRecord(reply)) return "";
  const texts = [reply.error_msg, reply.message, reply.detail, reply.error];
  return (
    texts
      .filter((text) => typeof text === "string")
      .map((text) => text.trim())
      .find(Boolean) ?? ""
  );
}

/**
 * What to show for any failure, alone or after what has failed. A message without a Chinese word comes
 * from a library or the browser, and helps nobody here.
 */
export function messageOf(failure: unknown, otherwise = "请稍后重试"): string {
  const message = failure instanceof Error ? failure.message : "";
  return /\p{Script=Han}/u.test(message) ? message : otherwise;
}

/** What has failed, and why. Where nobody knows whether it has, that alone. */
export const explain = (failed: string, failure: unknown): string =>
  failure instanceof UnclearError ? failure.message : `${failed}: ${messageOf(failure)}`;

/** Whether the API itself lacks what was asked for. A gateway's page says 404 too, of whatever is there. */
export const isGone = (failure: unknown): boolean =>
  failure instanceof ApiError && failure.status === 404 && isRecord(failure.reply);

/** Gives nothing where a look found nothing. What is to be deleted needs `deleteSurely`. */
export function passIfGone(failure: unknown): undefined {
  if (!isGone(failure)) throw failure;
}
