import { createHash } from "node:crypto";

const INLINE_SCRIPT = /<script(?![^>]*\ssrc=)[^>]*>(.*?)<\/script>/gs;

/** Runs the page's own scripts and no others, whatever a person's text might bring into it. */
export function contentPolicy(page: string, framedBy: "'self'" | "'none'"): string {
  const own = Array.from(page.matchAll(INLINE_SCRIPT), ([, script = ""]) => {
    return `'sha256-${createHash("sha256").update(script).digest("base64")}'`;
  });
  return [
    // The converter of videos is WebAssembly.
    ["script-src 'self' 'wasm-unsafe-eval'", ...own].join(" "),
    // Web pages of others are shown in one.
    "object-src http: https:",
    "base-uri 'none'",
    `frame-ancestors ${framedBy}`,
  ].join("; ");
}
