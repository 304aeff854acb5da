import { ApiError, NetworkError } from "../api/ApiError";

/** An upload that can't begin, for a reason on this device such as a missing file. Trying again won't help. */
export class LocalFileError extends Error {
  override readonly name = "LocalFileError";
}

/** The object storage refused an upload, with one of its own codes. */
export class StorageError extends Error {
  override readonly name = "StorageError";

  constructor(
    message: string,
    readonly code: string,
  ) {
    super(message);
  }
}

/** Error codes of uploads that may succeed with new credentials or a better connection. */
const PASSING_STORAGE_CODES = new Set([
  "AccessDenied",
  "SignatureDoesNotMatch",
  "RequestTimeout",
  "RequestTimeTooSkewed",
  "InternalError",
  "ServiceUnavailable",
]);

const BROWSER_FAILURES = new Set(["AbortError", "TimeoutError", "NetworkError"]);
const NETWORK_WORDS =
  /network|socket|connection|timeout|host lookup|failed to fetch|load failed|网络/i;

type Cause = "device" | "network" | "refusal" | "unknown";

function causeOf(error: unknown): Cause {
  if (error instanceof LocalFileError) return "device";
  if (error instanceof StorageError)
    return PASSING_STORAGE_CODES.has(error.code) ? "network" : "refusal";
  if (error instanceof NetworkError) return "network";
  if (error instanceof ApiError) return "refusal";
  if (error instanceof DOMException && BROWSER_FAILURES.has(error.name)) return "network";
  return NETWORK_WORDS.test(String(error)) ? "network" : "unknown";
}

/** Whether the network is to blame for a failed upload. */
export function isNetworkRelatedUploadError(error: unknown): boolean {
  return causeOf(error) === "network";
}

/** Whether to offer another try in place of the error's own text. */
export function shouldShowVideoUploadRetryOverlay(error: unknown): boolean {
  return ["network", "refusal"].includes(causeOf(error));
}
