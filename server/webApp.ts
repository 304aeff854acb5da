import { createHash } from "node:crypto";
import type { IncomingHttpHeaders } from "node:http";
import { readdirSync, readFileSync } from "node:fs";
import { basename, join } from "node:path";
import fastifyStatic from "@fastify/static";
import type { FastifyInstance } from "fastify";
import { isFramedPolicy, PRIVACY_POLICY } from "./privacyPolicy";

const A_YEAR = "public, max-age=31536000, immutable";
/**
 * Asks browsers not to keep a page that was left. Such a page could hold a lock for which the next one would
 * wait.
 */
const NEVER = "no-store";
const INLINE_SCRIPT = /<script(?![^>]*\ssrc=)[^>]*>(.*?)<\/script>/gs;

export function serveWebApp(app: FastifyInstance, webRoot: string): void {
  const pages = readdirSync(webRoot).filter((name) => name.endsWith(".html"));
  const policies = new Map(
    pages.map((name) => {
      // No frame may show the app, as a campaign page could otherwise open the app inside the app.
      const framedBy = name === PRIVACY_POLICY ? "'self'" : "'none'";
      return [name, contentPolicy(readFileSync(join(webRoot, name), "utf8"), framedBy)];
    }),
  );
  app.register(fastifyStatic, {
    root: webRoot,
    cacheControl: false,
    setHeaders(reply, path) {
      const isHashed = path.slice(webRoot.length).startsWith("/assets/");
      const otherwise = path.endsWith(".html") ? NEVER : "no-cache";
      reply.setHeader("cache-control", isHashed ? A_YEAR : otherwise);
      const policy = policies.get(basename(path));
      if (policy) reply.setHeader("content-security-policy", policy);
    },
  });
}

export function pageFileFor(url: string, headers: IncomingHttpHeaders): string {
  return isFramedPolicy(url, headers) ? PRIVACY_POLICY : "index.html";
}

export function isPage(method: string, url: string): boolean {
  return method === "GET" && !/^\/(api|auth|dev|assets)(?![^/?])/.test(url);
}

function contentPolicy(page: string, framedBy: "'self'" | "'none'"): string {
  const own = Array.from(page.matchAll(INLINE_SCRIPT), ([, script = ""]) => {
    return `'sha256-${createHash("sha256").update(script).digest("base64")}'`;
  });
  return [
    // The video converter is WebAssembly.
    ["script-src 'self' 'wasm-unsafe-eval'", ...own].join(" "),
    // The app shows external web pages in an <object>.
    "object-src http: https:",
    "base-uri 'none'",
    `frame-ancestors ${framedBy}`,
  ].join("; ");
}
