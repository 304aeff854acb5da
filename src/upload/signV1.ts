/*
 * Signs a storage request with HMAC-SHA1 and returns the headers to send. Date and token are added
 * before signing, since the signed text must cover them.
 */
import { bytesOf, hmac } from "./digests";
import { headerLines, type Sign, type UnsignedRequest } from "./UnsignedRequest";

const SIGNED_QUERY = ["partNumber", "uploadId", "uploads"];

/** For storage services that don't know version 4. */
export const signV1: Sign = async (request, credentials, at) => {
  const headers = {
    ...request.headers,
    "x-oss-date": at.toUTCString(),
    "x-oss-security-token": credentials.securityToken,
  };
  const key = bytesOf(credentials.accessKeySecret);
  const signature = await hmac("SHA-1", key, textToSignV1({ ...request, headers }));
  const text = btoa(String.fromCharCode(...signature));
  return { ...headers, authorization: `OSS ${credentials.accessKeyId}:${text}` };
};

export function textToSignV1({ method, bucket, key, query, headers }: UnsignedRequest): string {
  // The fixed list sets the order: uploadId "7" and partNumber "2" give "partNumber=2&uploadId=7".
  // A name with an empty value stands alone, without "=".
  const signedQuery = SIGNED_QUERY.filter((name) => name in query)
    .map((name) => name + (query[name] && `=${query[name]}`))
    .join("&");
  // A missing header becomes an empty line, so the later lines keep their places.
  return [
    method,
    headers["content-md5"],
    headers["content-type"],
    // Browsers don't let a page set the header "Date".
    headers["x-oss-date"] ?? headers.date,
    ...headerLines(headers).filter((line) => line.startsWith("x-oss-")),
    `/${bucket}/${key}${signedQuery && `?${signedQuery}`}`,
  ].join("\n");
}
