import type { IncomingHttpHeaders } from "node:http";

export const PRIVACY_POLICY = "privacy-policy.html";

/**
 * Whether a request is for the privacy policy. The app has the same address, but only the policy is loaded in
 * a frame.
 */
export function isFramedPolicy(url: string, headers: IncomingHttpHeaders): boolean {
  return /^\/nimboMobile\//i.test(url) && headers["sec-fetch-dest"] === "iframe";
}
