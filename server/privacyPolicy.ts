import type { IncomingHttpHeaders } from "node:http";

export const PRIVACY_POLICY = "privacy-policy.html";

/**
 * Whether a request is for the privacy policy. Its address differs from that of shared links, which open the
 * app, only behind the "#", which no server sees. But only the policy is shown in a frame.
 */
export function isFramedPolicy(url: string, headers: IncomingHttpHeaders): boolean {
  return /^\/nimboMobile\//i.test(url) && headers["sec-fetch-dest"] === "iframe";
}
