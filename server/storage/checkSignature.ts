/*
 * Decides whether a request was signed with a temporary key, and returns that key so that the
 * caller can limit the request to its folder. The key's id, found in the authorization header,
 * leads to the secret, with which the signature is computed again from the request and compared.
 * Two formats are understood, version 4 with HMAC-SHA256 and version 1 with HMAC-SHA1. Each
 * failure is a 403 with a code of its own.
 */
import { createHash, createHmac, timingSafeEqual } from "node:crypto";
import { Refusal } from "../Refusal";
import type { TemporaryKey, TemporaryKeys } from "./TemporaryKeys";

export interface SignedRequest {
  readonly method: string;
  readonly bucket: string;
  readonly key: string;
  readonly query: URLSearchParams;
  readonly headers: Readonly<Record<string, string | string[] | undefined>>;
}

const LARGEST_SKEW_MS = 15 * 60_000;
/**
 * The groups are id, whole scope, day, region, additional headers and signature. The id comes
 * first in `V1` too, so one index serves both.
 */
const V4 =
  /^OSS4-HMAC-SHA256 Credential=([^/,]+)\/((\d{8})\/([^/,]+)\/oss\/aliyun_v4_request), ?(?:AdditionalHeaders=([^,]+), ?)?Signature=([0-9a-f]{64})$/;
const V1 = /^OSS ([^:]+):([\w+/=]+)$/;
const V1_SIGNED_QUERY = new Set(["uploads", "uploadId", "partNumber"]);

export function checkSignature(
  request: SignedRequest,
  keys: TemporaryKeys,
  now: number,
): TemporaryKey {
  const authorization = header(request, "authorization");
  const id = (V4.exec(authorization) ?? V1.exec(authorization))?.[1];
  if (!id) throw new Refusal(403, "缺少签名", "AccessDenied");
  const key = keys.get(id);
  if (!key) throw new Refusal(403, "访问密钥无效", "InvalidAccessKeyId");
  if (!isSame(header(request, "x-oss-security-token"), key.token))
    throw new Refusal(403, "安全令牌无效", "InvalidSecurityToken");

  const skew = Math.abs(timeOf(header(request, "x-oss-date")) - now);
  // Written as a negation because an unreadable or absent date gives NaN, which must be refused as
  // well.
  if (!(skew <= LARGEST_SKEW_MS)) {
    const ServerTime = new Date(now).toISOString();
    throw new Refusal(403, "时间相差过大", "RequestTimeTooSkewed", { ServerTime });
  }
  // Expired keys are still remembered for a while, so this can tell their holder to get a new one.
  // Forgotten ones end above as invalid.
  if (key.expiresAt < now) throw new Refusal(403, "安全令牌已过期", "SecurityTokenExpired");
  if (!isSignedWith(key.secret, request))
    throw new Refusal(403, "签名不匹配", "SignatureDoesNotMatch");
  return key;
}

function isSignedWith(secret: string, request: SignedRequest): boolean {
  const authorization = header(request, "authorization");
  const v4 = V4.exec(authorization);
  // One of the two patterns has matched in `checkSignature`, so if it wasn't `V4`, `V1` matches
  // here.
  if (!v4) return isSame(V1.exec(authorization)![2]!, signatureV1(secret, request));
  const [, , scope, day, region, additional = "", signature] = v4;
  const names = additional.split(";").filter(Boolean);
  // The signing key is derived from the day in the scope, so the date of the request must begin
  // with the same day.
  const isOfDay = header(request, "x-oss-date").startsWith(day!);
  return isOfDay && isSame(signature!, signatureV4(secret, request, { scope, day, region, names }));
}

interface Scope {
  scope: string | undefined;
  day: string | undefined;
  region: string | undefined;
  names: readonly string[];
}

function signatureV4(secret: string, request: SignedRequest, { scope, day, region, names }: Scope) {
  const signed = Object.keys(request.headers)
    .filter(
      (name) =>
        name.startsWith("x-oss-") ||
        ["content-type", "content-md5"].includes(name) ||
        names.includes(name),
    )
    .toSorted();
  // Has to match the signer's text byte for byte. Slashes in the key stay as they are, pairs of
  // the query are sorted once encoded, and a name without a value, such as `uploads`, gets no "=".
  const canonical = [
    request.method,
    `/${request.bucket}/${request.key.split("/").map(encode).join("/")}`,
    [...request.query]
      .map(([name, value]) => encode(name) + (value && `=${encode(value)}`))
      .toSorted()
      .join("&"),
    ...signed.map((name) => `${name}:${header(request, name)}`),
    "",
    names.join(";"),
    header(request, "x-oss-content-sha256"),
  ].join("\n");
  const hash = createHash("sha256").update(canonical).digest("hex");
  const text = ["OSS4-HMAC-SHA256", header(request, "x-oss-date"), scope, hash].join("\n");
  // Each digest is the key for the next message: day, region and two fixed words narrow the secret
  // down, and the last round signs the text.
  return [day!, region!, "oss", "aliyun_v4_request", text]
    .reduce<Buffer>(
      (key, message) => createHmac("sha256", key).update(message).digest(),
      Buffer.from(`aliyun_v4${secret}`),
    )
    .toString("hex");
}

function signatureV1(secret: string, request: SignedRequest): string {
  const own = Object.keys(request.headers).filter((name) => name.startsWith("x-oss-"));
  const query = [...request.query]
    .filter(([name]) => V1_SIGNED_QUERY.has(name))
    .map(([name, value]) => name + (value && `=${value}`))
    .toSorted()
    .join("&");
  // Unlike version 4, this takes the key and query unencoded, and only the parameters in
  // `V1_SIGNED_QUERY`.
  const text = [
    request.method,
    header(request, "content-md5"),
    header(request, "content-type"),
    header(request, "x-oss-date"),
    ...own.toSorted().map((name) => `${name}:${header(request, name)}`),
    `/${request.bucket}/${request.key}${query && `?${query}`}`,
  ].join("\n");
  return createHmac("sha1", secret).update(text).digest("base64");
}

function header(request: SignedRequest, name: string): string {
  // Node gives header names in lower case, so `name` must be in lower case too. An absent header
  // counts as empty text.
  return String(request.headers[name] ?? "").trim();
}

/** Version 4 of the signature writes the time as "20250411T064124Z", version 1 as HTTP does. */
function timeOf(text: string): number {
  return Date.parse(
    text.replace(/^(\d{4})(\d\d)(\d\d)T(\d\d)(\d\d)(\d\d)Z$/, "$1-$2-$3T$4:$5:$6Z"),
  );
}

/**
 * `encodeURIComponent` leaves these five signs alone, but the signature needs them encoded: "("
 * becomes "%28".
 */
function encode(text: string): string {
  return encodeURIComponent(text).replace(
    /[!'()*]/g,
    (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`,
  );
}

function isSame(one: string, other: string): boolean {
  // `timingSafeEqual` throws if the lengths differ. Digests are equally long whatever the texts
  // are.
  const [a, b] = [one, other].map((text) => createHash("sha256").update(text).digest());
  return timingSafeEqual(a!, b!);
}
