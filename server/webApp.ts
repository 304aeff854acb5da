import type { IncomingHttpHeaders } from "node:http";
import fastifyStatic from "@fastify/static";
import type { FastifyInstance } from "fastify";
import { isFramedPolicy, POLICY } from "./framedPolicy";

const A_YEAR = "public, max-age=31536000, immutable";

/** Serves the built app. Files under /assets carry a hash in their names, so they never change. */
export function serveWebApp(app: FastifyInstance, webRoot: string): void {
  app.register(fastifyStatic, {
    root: webRoot,
    cacheControl: false,
    setHeaders(reply, path) {
      const isHashed = path.slice(webRoot.length).startsWith("/assets/");
      reply.setHeader("cache-control", isHashed ? A_YEAR : "no-cache");
      // A campaign page that leads its frame here would have the app inside the app.
      const mayFrame = path.endsWith(POLICY) ? "'self'" : "'none'";
      reply.setHeader("content-security-policy", `frame-ancestors ${mayFrame}`);
    },
  });
}

/** The file behind an address of the app, which draws its pages itself. */
export function pageFileFor(url: string, headers: IncomingHttpHeaders): string {
  return isFramedPolicy(url, headers) ? POLICY : "index.html";
}

/** Whether an address without a file is one of the app's pages, which it draws itself. */
export function isPage(method: string, url: string): boolean {
  return method === "GET" && !/^\/(api|auth|dev|assets)(?![^/?])/.test(url);
}
