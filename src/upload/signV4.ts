/*
 * Signs a storage request with a chain of HMAC-SHA256 keys and returns the headers to send. The
 * date, region and product form a scope, which goes into the key, the signed text and the
 * authorization, so all three must agree.
 */
import { bytesOf, hex, hmac, sha256 } from "./digests";
import {
  encodePath,
  encodeQuery,
  headerLines,
  type Sign,
  type UnsignedRequest,
} from "./UnsignedRequest";

const ALGORITHM = "OSS4-HMAC-SHA256";
const PRODUCT = "oss";
const TERMINATOR = "aliyun_v4_request";

export const signV4: Sign = async (request, credentials, at) => {
  // Turns "2025-04-11T06:41:24.000Z" into "20250411T064124Z", whose first eight characters are the
  // day.
  const time = at.toISOString().replace(/[-:]|\.\d+/g, "");
  const headers = {
    ...request.headers,
    "x-oss-content-sha256": "UNSIGNED-PAYLOAD",
    "x-oss-date": time,
    "x-oss-security-token": credentials.securityToken,
  };
  const steps = [time.slice(0, 8), credentials.region, PRODUCT, TERMINATOR];
  const scope = steps.join("/");

  let key = bytesOf(`aliyun_v4${credentials.accessKeySecret}`);
  // Each result is the key for the next step, so the steps must run in this order.
  for (const step of steps) key = await hmac("SHA-256", key, step);
  const signature = await hmac("SHA-256", key, await textToSignV4({ ...request, headers }, scope));

  const additional = additionalNames(headers);
  const authorization = [
    `${ALGORITHM} Credential=${credentials.accessKeyId}/${scope}`,
    additional && `AdditionalHeaders=${additional}`,
    `Signature=${hex(signature)}`,
  ];
  return { ...headers, authorization: authorization.filter(Boolean).join(",") };
};

export async function textToSignV4(request: UnsignedRequest, scope: string): Promise<string> {
  const { method, bucket, key, query, headers } = request;
  // The last line holds the header's "UNSIGNED-PAYLOAD" in place of a hash, so signing needn't
  // read the body.
  const canonical = [
    method,
    `/${bucket}/${encodePath(key)}`,
    encodeQuery(query),
    ...headerLines(headers),
    "",
    additionalNames(headers),
    headers["x-oss-content-sha256"],
  ].join("\n");
  return [ALGORITHM, headers["x-oss-date"], scope, await sha256(bytesOf(canonical))].join("\n");
}

/** Names the signed headers, except for those that version 4 always signs. */
function additionalNames(headers: UnsignedRequest["headers"]): string {
  // The pattern knows lower case only, so header names must come that way.
  return Object.keys(headers)
    .filter((name) => !/^(x-oss-.+|content-type|content-md5)$/.test(name))
    .toSorted()
    .join(";");
}
