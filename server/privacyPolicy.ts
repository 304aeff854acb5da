import type { IncomingHttpHeaders } from "node:http";

export const PRIVACY_POLICY = "privacy-policy.html";

/**
 * The mobile web address leads into the app, as shared links want it. Only the privacy policy is shown in a
 * frame there; what stands behind "#" no server gets to see.
 */
export function isFramedPolicy(url: string, headers: IncomingHttpHeaders): boolean {
  return /^\/nimboMobile\//i.test(url) && headers["sec-fetch-dest"] === "iframe";
}
