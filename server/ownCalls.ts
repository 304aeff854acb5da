import type { FastifyInstance } from "fastify";

/** Calls that only this server has. They make things safer; the app finds its way without them. */
const OWN_CALLS = new Set([
  "PUT /api/v1/projects/:id/script",
  "POST /api/v1/newPost/withdraw",
  "POST /api/v1/video/published",
  "GET /api/v1/user/membership",
  "POST /api/v1/oss/discard",
]);

/** Answers them as a server does that never had them. */
export function hideOwnCalls(app: FastifyInstance): void {
  app.addHook("onRequest", async ({ method, routeOptions }, reply) => {
    if (OWN_CALLS.has(`${method} ${routeOptions.url}`))
      return reply.code(404).send({ detail: "Not Found" });
  });
}
