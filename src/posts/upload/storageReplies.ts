import { isNetworkRelatedUploadError, StorageError } from "../../media/uploadErrors";
import type { Answer } from "./send";

/** Refusals that new credentials, or the right time, put right. */
const CREDENTIAL_CODES = new Set([
  "AccessDenied",
  "InvalidAccessKeyId",
  "InvalidSecurityToken",
  "SecurityTokenExpired",
  "SignatureDoesNotMatch",
  "RequestTimeTooSkewed",
]);

/** What a refusal without a text means, such as that of a HEAD request. */
const CODES_BY_STATUS: Record<number, string> = { 403: "AccessDenied", 404: "NoSuchKey" };

/** The text of the first element with that name. Storage replies hold nothing that would need a parser. */
export function xmlText(xml: string, name: string): string | undefined {
  return new RegExp(`<${name}>([^<]*)</${name}>`).exec(xml)?.[1];
}

export function refusalIn({ status, text }: Answer): StorageError {
  const otherwise = status >= 500 ? "ServiceUnavailable" : "InvalidRequest";
  const code = xmlText(text, "Code") ?? CODES_BY_STATUS[status] ?? otherwise;
  return new StorageError("上传失败，请稍后重试", code);
}

export function isStorageError(error: unknown, code: string): boolean {
  return error instanceof StorageError && error.code === code;
}

export function isCredentialError(error: unknown): boolean {
  return error instanceof StorageError && CREDENTIAL_CODES.has(error.code);
}

/** Whether the same request may succeed a little later. */
export function isPassing(error: unknown): boolean {
  return isNetworkRelatedUploadError(error) && !isCredentialError(error);
}
