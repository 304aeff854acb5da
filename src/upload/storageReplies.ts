import { ApiError } from "../api/ApiError";
import { isNetworkRelatedUploadError, StorageError } from "./uploadErrors";
import type { Answer } from "./sendRequest";

/** Error codes of requests that may succeed with new credentials, or with the right time. */
const CREDENTIAL_CODES = new Set([
  "AccessDenied",
  "InvalidAccessKeyId",
  "InvalidSecurityToken",
  "SecurityTokenExpired",
  "SignatureDoesNotMatch",
  "RequestTimeTooSkewed",
]);

/** Error codes for replies that give none, such as those to a HEAD request. */
const CODES_BY_STATUS: Record<number, string> = { 403: "AccessDenied", 404: "NoSuchKey" };

/** The server has no room left. Trying again at once wouldn't help. */
const FULL = 507;

const isBusy = (status: number) => (status >= 500 && status !== FULL) || status === 429;

/** Storage replies are too simple to need an XML parser. */
export function xmlText(xml: string, name: string): string | undefined {
  return new RegExp(`<${name}>([^<]*)</${name}>`).exec(xml)?.[1];
}

export function refusalIn({ status, text }: Answer): StorageError {
  const given = xmlText(text, "Code") ?? CODES_BY_STATUS[status] ?? "InvalidRequest";
  const message = status === FULL ? "存储空间不足" : "上传失败，请稍后重试";
  return new StorageError(message, isBusy(status) ? "ServiceUnavailable" : given);
}

export function isStorageError(error: unknown, code: string): boolean {
  return error instanceof StorageError && error.code === code;
}

export function isCredentialError(error: unknown): boolean {
  return error instanceof StorageError && CREDENTIAL_CODES.has(error.code);
}

export function isTemporary(error: unknown): boolean {
  if (error instanceof ApiError && error.status) return isBusy(error.status);
  return isNetworkRelatedUploadError(error) && !isCredentialError(error);
}
