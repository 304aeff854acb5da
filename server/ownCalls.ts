/*
 * Makes this server answer like another one that lacks some of its calls and fields. Fastify hooks
 * do this in the order of a request: the first turns away calls that the other server wouldn't
 * have, the second shortens the page asked for, and the last rewrites the answer before it becomes
 * JSON. Routes therefore need no knowledge of the imitation. Frames of the live socket don't pass
 * through these hooks, so they get their own function.
 */
import type { FastifyInstance, FastifyReply } from "fastify";
import type { Backend } from "./Backend";
import { plainAnswer } from "./aiStandIn/screenwriter/plainAnswer";

/**
 * Each entry is a method, a space and the route's pattern, with `:id` unfilled, since the hook
 * compares it with `routeOptions.url`.
 */
const OWN_CALLS = new Set([
  "PUT /api/v1/projects/:id/script",
  "POST /api/v1/newPost/withdraw",
  "POST /api/v1/video/published",
  "GET /api/v1/user/membership",
  "POST /api/v1/oss/discard",
  "POST /api/v1/newPost/report",
  "POST /api/v1/user/delete",
]);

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
/**
 * Gives the new payload, and may set another status code through `reply`.
 */
type Answer = (payload: Payload, reply: FastifyReply) => unknown;

/** Lists whose pages aren't full on other servers. */
const SHORT_PAGES = /v1\/newPost\/(tag\/post|division)\/list$/;

/** How other servers answer some of the calls that they share with this one. */
const PLAIN_REPLIES: readonly [calls: RegExp, answer: Answer][] = [
  [/auth\/v1\/(token|verify)/, knownOtherwise],
  [/v1\/(projects|characters|episodes|scenes)\//, without(...OWN_SCRIPT_FIELDS)],
  [/\/purchase$/, without("status", "amount")],
  [/v1\/scripts\b/, without("is_purchased")],
  [/v1\/script-generation\//, plainAnswer],
  [/v1\/newPost\/(info|user\/list)$/, without("is_review")],
  [/v1\/posts\/interactions$/, without("data")],
  [SHORT_PAGES, without("total", "pages")],
  [/v1\/newPost\/add\/comment$/, without("user_id", "user_name", "user_avatar", "user_info")],
  [/v1\/faces\/(user|accessible)$/, missingWhenEmpty],
  [/v1\/aimodel\/(image|video)$/, refusedInside],
  [/v1\/aimodel\/status/, unworded],
  [/v1\/dm\//, without("seq", "latest_seq", "client_message_id", "unread_count")],
  [/v1\/draw\/records$/, without("id")],
  [/v1\/user\/points\/exchange$/, () => true],
  [/v1\/user\/points\/exchange\/rules$/, without("total_times")],
  [/v1\/user\/checkin\/info$/, without("knowledge_balance")],
];

/** Frames of the live socket as other servers send them, without these fields. */
const PLAIN_FRAMES: Readonly<Record<string, (frame: Payload) => Payload>> = {
  send_message_ack: without("data", "is_duplicate"),
  new_message: without("seq"),
};

/** Imitates another server, to test that the app works with it. */
export function hideOwnCalls(app: FastifyInstance, backend: Backend): void {
  // Runs before the body is parsed and before the route's handler, so a hidden call has no effect.
  app.addHook("onRequest", async ({ method, routeOptions }, reply) => {
    if (OWN_CALLS.has(`${method} ${routeOptions.url}`))
      return reply.code(404).send({ detail: "Not Found" });
  });
  // The body has been parsed by now, but the handler hasn't read it. A `size` of 20 becomes 19,
  // while 1 stays, as it would otherwise ask for an empty page.
  app.addHook("preHandler", async ({ url, body }) => {
    const asked = body as { size: number };
    if (SHORT_PAGES.test(url) && asked.size > 1) asked.size--;
  });
  // The first pattern that matches decides alone, so the order of `PLAIN_REPLIES` counts wherever
  // two of them fit one URL.
  app.addHook("preSerialization", async ({ url }, reply, payload) => {
    const [, answer] = PLAIN_REPLIES.find(([calls]) => calls.test(url)) ?? [];
    return answer ? answer(payload as Payload, reply) : payload;
  });
  // Frames of types that aren't listed go out unchanged.
  backend.switchboard.phrase = (frame) => PLAIN_FRAMES[String(frame.type)]?.(frame) ?? frame;
  backend.notices.markRead = () => {};
  backend.screenwriter.keepsAtOnce = true;
}

/**
 * Drops the fields at every depth, as `JSON.stringify` calls the replacer for nested objects too.
 * The result is a copy, so objects that the handler still holds keep their fields.
 */
function without(...names: readonly string[]) {
  const fields = new Set(names);
  return (payload: Payload): Payload =>
    JSON.parse(
      JSON.stringify(payload, (name, value: unknown) => (fields.has(name) ? undefined : value)),
    );
}

/** Imitates a login service that has ids of its own for people. */
function knownOtherwise(payload: Payload): unknown {
  // The id "7" becomes "login-7", and "7" moves to `im_user_id`, where the app can still find it.
  const { user } = payload as { user?: { id: string; user_metadata: object } };
  if (!user) return payload;
  const user_metadata = { ...user.user_metadata, im_user_id: user.id };
  return { ...payload, user: { ...user, id: `login-${user.id}`, user_metadata } };
}

/**
 * Changes only an answer whose `items` is an empty list. One without such a list passes as it is.
 */
function missingWhenEmpty(payload: Payload, reply: FastifyReply): unknown {
  if (!Array.isArray(payload.items) || payload.items.length > 0) return payload;
  reply.code(404);
  return { detail: "Not Found" };
}

/** Imitates servers that send no `task_status` once the video has an address. */
function unworded(payload: Payload): Payload {
  // Searches the whole answer as text, so the address may be in any field.
  return JSON.stringify(payload).includes(".mp4") ? without("task_status")(payload) : payload;
}

/**
 * Turns a failure into a status of 200 with the failure inside: `{ detail: "x" }` becomes `{
 * success: true, data: { detail: "x" } }`.
 */
function refusedInside(payload: Payload, reply: FastifyReply): unknown {
  if (payload.success) return payload;
  reply.code(200);
  return { success: true, data: payload };
}
