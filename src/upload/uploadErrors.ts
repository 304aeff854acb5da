/*
 * Sorts whatever an upload may throw into four causes, from which the two exported questions are
 * answered. A refusal still lets the person try again, but isn't a network fault.
 */
import { ApiError, NetworkError } from "../api/ApiError";
import { LocalFileError } from "./LocalFileError";

export class StorageError extends Error {
  override readonly name = "StorageError";

  constructor(
    message: string,
    readonly code: string,
  ) {
    super(message);
  }
}

/**
 * Storage codes that a later try may get past; all others count as refusals.
 */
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
  // Known classes are tested before the text, so that a message which mentions the network can't
  // change their cause.
  if (error instanceof LocalFileError) return "device";
  if (error instanceof StorageError)
    return PASSING_STORAGE_CODES.has(error.code) ? "network" : "refusal";
  if (error instanceof NetworkError) return "network";
  if (error instanceof ApiError) return "refusal";
  if (error instanceof DOMException && BROWSER_FAILURES.has(error.name)) return "network";
  // String() puts the name before the message and also takes plain texts and undefined.
  return NETWORK_WORDS.test(String(error)) ? "network" : "unknown";
}

export function isNetworkRelatedUploadError(error: unknown): boolean {
  return causeOf(error) === "network";
}

export function shouldShowVideoUploadRetryOverlay(error: unknown): boolean {
  return ["network", "refusal"].includes(causeOf(error));
}
