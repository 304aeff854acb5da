/** Query keys, in lower case. */
const SIGNATURE_KEYS = new Set([
  "signature",
  "ossaccesskeyid",
  "security-token",
  "stssecuritytoken",
  "x-oss-security-token",
  "x-oss-signature",
  "x-oss-credential",
  "x-oss-signature-version",
  "x-oss-date",
  "x-oss-expires",
  "key-pair-id",
  "policy",
]);

/** Whether a query key shows that an address is signed. "expires" alone doesn't. */
export function isSignatureKey(key: string): boolean {
  const lower = key.toLowerCase();
  return SIGNATURE_KEYS.has(lower) || lower.startsWith("x-amz-");
}

/** Whether a query key's value may change when the same object is signed anew. */
export function isSigningKey(key: string): boolean {
  return isSignatureKey(key) || key.toLowerCase() === "expires";
}
