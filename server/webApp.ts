import type { IncomingHttpHeaders } from "node:http";
import { readdirSync, readFileSync } from "node:fs";
import { basename, join } from "node:path";
import fastifyStatic from "@fastify/static";
import type { FastifyInstance } from "fastify";
import { contentPolicy } from "./contentPolicy";
import { isFramedPolicy, PRIVACY_POLICY } from "./privacyPolicy";

const A_YEAR = "public, max-age=31536000, immutable";
/**
 * Safari would keep a page that was left for a while, and with it the lock of a change that it hadn't finished:
 * the next page of the app would wait for that, and stay white.
 */
const NEVER = "no-store";

/** Serves the built app. Files under /assets carry a hash in their names, so they never change. */
export function serveWebApp(app: FastifyInstance, webRoot: string): void {
  const pages = readdirSync(webRoot).filter((name) => name.endsWith(".html"));
  const policies = new Map(
    pages.map((name) => {
      // A campaign page that leads its frame to the app would have the app inside the app.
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

/** The file behind an address of the app, which draws its pages itself. */
export function pageFileFor(url: string, headers: IncomingHttpHeaders): string {
  return isFramedPolicy(url, headers) ? PRIVACY_POLICY : "index.html";
}

/** Whether an address without a file is one of the app's pages, which it draws itself. */
export function isPage(method: string, url: string): boolean {
  return method === "GET" && !/^\/(api|auth|dev|assets)(?![^/?])/.test(url);
}
