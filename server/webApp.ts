import fastifyStatic from "@fastify/static";
import type { FastifyInstance } from "fastify";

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
      reply.setHeader("content-security-policy", "frame-ancestors 'none'");
    },
  });
}

/** Whether an address without a file is one of the app's pages, which it draws itself. */
export function isPage(method: string, url: string): boolean {
  return method === "GET" && !/^\/(api|auth|dev|assets)(?![^/?])/.test(url);
}
