import type { FastifyInstance, FastifyReply } from "fastify";
import type { Backend } from "./Backend";
import { plainAnswer } from "./aiStandIn/screenwriter/plainAnswer";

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
const OWN_SCRIPT_FIELDS = [
  "revision",
  "settings",
  "market_script_id",
  "character_count",
  "episode_count",
  "scene_count",
  "position",
  "personality",
  "background",
  "appearance",
  "final_video_clips",
  "image_ratio",
  "video_image_url",
  "video_ratio",
];

type Payload = Readonly<Record<string, unknown>>;
type Answer = (payload: Payload, reply: FastifyReply) => unknown;

/** The lists of which another one hides a post after it has cut the page. */
const SHORT_PAGES = /v1\/newPost\/(tag\/post|division)\/list$/;

/** Calls that all servers have, and how another one answers them. */
const PLAIN_REPLIES: readonly [calls: RegExp, answer: Answer][] = [
  [/v1\/(projects|characters|episodes|scenes)\//, without(...OWN_SCRIPT_FIELDS)],
  [/v1\/scripts\b/, without("is_purchased")],
  [/v1\/script-generation\//, plainAnswer],
  [/v1\/posts\/interactions$/, without("data")],
  [SHORT_PAGES, without("total", "pages")],
  [/v1\/newPost\/add\/comment$/, without("user_id", "user_name", "user_avatar", "user_info")],
  [/v1\/faces\/(user|accessible)$/, missingWhenEmpty],
  [/v1\/aimodel\/(image|video)$/, refusedInside],
  [/v1\/aimodel\/status/, unworded],
  [/v1\/dm\//, without("seq", "latest_seq", "client_message_id", "unread_count")],
  [/v1\/draw\/records$/, without("id")],
  [/v1\/user\/points\/exchange\/rules$/, without("total_times")],
  [/v1\/user\/checkin\/info$/, without("knowledge_balance")],
];

/** What people hear over the live socket, likewise. */
const PLAIN_FRAMES: Readonly<Record<string, (frame: Payload) => Payload>> = {
  send_message_ack: without("data", "is_duplicate"),
  new_message: without("seq"),
};

/** Answers as a server does that never had these calls and fields, and says less than this one. */
export function hideOwnCalls(app: FastifyInstance, backend: Backend): void {
  app.addHook("onRequest", async ({ method, routeOptions }, reply) => {
    if (OWN_CALLS.has(`${method} ${routeOptions.url}`))
      return reply.code(404).send({ detail: "Not Found" });
  });
  app.addHook("preHandler", async ({ url, body }) => {
    const asked = body as { size: number };
    if (SHORT_PAGES.test(url) && asked.size > 1) asked.size--;
  });
  app.addHook("preSerialization", async ({ url }, reply, payload) => {
    const [, answer] = PLAIN_REPLIES.find(([calls]) => calls.test(url)) ?? [];
    return answer ? answer(payload as Payload, reply) : payload;
  });
  backend.switchboard.phrase = (frame) => PLAIN_FRAMES[String(frame.type)]?.(frame) ?? frame;
  backend.notices.markRead = () => {};
  backend.screenwriter.keepsAtOnce = true;
}

function without(...names: readonly string[]) {
  const fields = new Set(names);
  return (payload: Payload): Payload =>
    JSON.parse(
      JSON.stringify(payload, (name, value: unknown) => (fields.has(name) ? undefined : value)),
    );
}

function missingWhenEmpty(payload: Payload, reply: FastifyReply): unknown {
  if (!Array.isArray(payload.items) || payload.items.length > 0) return payload;
  reply.code(404);
  return { detail: "Not Found" };
}

/** Leaves out the status once there is a video: then only its address tells that the task has ended. */
function unworded(payload: Payload): Payload {
  return JSON.stringify(payload).includes(".mp4") ? without("task_status")(payload) : payload;
}

/** A refusal with a good status, in the place of what was asked for. */
function refusedInside(payload: Payload, reply: FastifyReply): unknown {
  if (payload.success) return payload;
  reply.code(200);
  return { success: true, data: payload };
}
