import type { FastifyInstance } from "fastify";
import type { Backend } from "./Backend";
import { plainAnswer } from "./scripts/plainAnswer";

/** Calls that only this server has. No main road of the app depends on one. */
const OWN_CALLS = new Set([
  "PUT /api/v1/projects/:id/script",
  "POST /api/v1/newPost/withdraw",
  "POST /api/v1/video/published",
  "GET /api/v1/user/membership",
  "POST /api/v1/oss/discard",
  "POST /api/v1/newPost/report",
  "POST /api/v1/user/delete",
]);

/** What only this server tells of a script and its parts. */
const OWN_SCRIPT_FIELDS = new Set([
  "revision",
  "settings",
  "market_script_id",
  "character_count",
  "episode_count",
  "scene_count",
  "empty_episode_count",
  "position",
  "personality",
  "background",
  "appearance",
  "final_video_clips",
  "image_ratio",
  "video_image_url",
  "video_ratio",
]);

/** What only this server tells of a script on offer. */
const OWN_MARKET_FIELDS = new Set(["is_purchased"]);

/** Calls that all servers have, and how another one answers them. */
const PLAIN_REPLIES: readonly [calls: RegExp, plain: (payload: unknown) => unknown][] = [
  [
    /^\/api\/v1\/(projects|characters|episodes|scenes)\//,
    (payload) => without(OWN_SCRIPT_FIELDS, payload),
  ],
  [/^\/api\/v1\/scripts\b/, (payload) => without(OWN_MARKET_FIELDS, payload)],
  [/^\/api\/v1\/script-generation\//, plainAnswer],
];

/** Answers as a server does that never had these calls and fields. */
export function hideOwnCalls(app: FastifyInstance, backend: Backend): void {
  app.addHook("onRequest", async ({ method, routeOptions }, reply) => {
    if (OWN_CALLS.has(`${method} ${routeOptions.url}`))
      return reply.code(404).send({ detail: "Not Found" });
  });
  app.addHook("preSerialization", async ({ url }, _reply, payload) => {
    const [, plain] = PLAIN_REPLIES.find(([calls]) => calls.test(url)) ?? [];
    return plain ? plain(payload) : payload;
  });
  backend.screenwriter.keepsAtOnce = true;
}

const without = (fields: ReadonlySet<string>, payload: unknown): unknown =>
  JSON.parse(
    JSON.stringify(payload, (name, value: unknown) => (fields.has(name) ? undefined : value)),
  );
