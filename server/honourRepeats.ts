import { createHash } from "node:crypto";
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type { Backend } from "./Backend";
import { Refusal } from "./Refusal";

declare module "fastify" {
  interface FastifyContextConfig {
    /** Set for a GET that creates something: replies to other GETs aren't kept. */
    isDeed?: boolean;
  }
}

interface KeptReply {
  readonly id: string;
  readonly status: number;
  readonly payload: unknown;
  readonly at: number;
  /** A hash of the request's body. A reply without it answers a repeat with any body. */
  readonly asked?: string;
}

interface Work {
  readonly done: Promise<void>;
  end(): void;
}

/** A phone that was switched off, or had no network, may repeat a request weeks later. */
const KEPT_MS = 30 * 24 * 60 * 60_000;
const LONGEST_KEY = 100;

/** Requests whose replies are still to be kept, each with the id to keep its reply by. */
const toKeep = new WeakMap<FastifyRequest, string>();

/**
 * Does the work of a request only once: a repeat with the same "Idempotency-Key" gets the first reply. A
 * repeat that arrives during the work waits for that reply. A key that comes again with another body is
 * refused, since the kept reply would tell of something that wasn't done.
 *
 * The changes that a route makes are stored in one transaction with the reply that it returns. A route that
 * awaits something first ends with `commit`.
 */
export function honourRepeats(app: FastifyInstance, backend: Backend): void {
  const replies = keptReplies(backend);
  const underWay = new Map<string, Work>();
  const workers = new WeakMap<FastifyRequest, string>();

  app.addHook("preHandler", async (request, reply) => {
    const id = idOf(request);
    if (!id) return;
    while (underWay.has(id)) await underWay.get(id)!.done;
    replies.deleteBelow("at", backend.clock() - KEPT_MS);
    const kept = replies.get(id);
    if (kept) {
      if (kept.asked && kept.asked !== askedBy(request))
        throw new Refusal(
          409,
          "上一次已经提交成功。要按现在的内容再来一次，请再点一次",
          "key_used",
        );
      return reply.code(kept.status).send(kept.payload);
    }
    underWay.set(id, begin());
    workers.set(request, id);
    toKeep.set(request, id);
  });

  app.addHook("onRoute", (route) => {
    const { handler } = route;
    route.handler = function (request, reply) {
      const work = () => handler.call(this, request, reply);
      return toKeep.has(request) ? commit(backend, reply, work) : work();
    };
  });

  // Keeps the replies that `commit` doesn't see, since a route sends them itself or awaits something first.
  // Being the first `preSerialization` hook, it runs before `send` returns: within `commit`, if that calls
  // `send`.
  app.addHook("preSerialization", async (_request, reply, payload) => {
    keep(backend, reply, payload);
    return payload;
  });

  app.addHook("onSend", async (request) => {
    const id = workers.get(request);
    if (!id) return;
    underWay.get(id)?.end();
    underWay.delete(id);
  });

  function idOf(request: FastifyRequest): string | undefined {
    const key = request.headers["idempotency-key"];
    const isDeed = request.method !== "GET" || request.routeOptions.config.isDeed;
    if (!isDeed || typeof key !== "string" || key.length > LONGEST_KEY) return undefined;
    return replyId(backend.caller(request).id, request, key);
  }
}

/**
 * Stores what `deed` changes and its reply, both or neither: wherever the server is stopped, a repeat does no
 * more and no less than was asked for.
 */
export function commit<T>(backend: Backend, reply: FastifyReply, deed: () => T): T {
  const outcome = backend.store.transaction(() => {
    try {
      const payload = deed();
      if (payload !== reply && !(payload instanceof Promise)) keep(backend, reply, payload);
      return { payload };
    } catch (error) {
      // Returns a refusal, since throwing it here would undo what the deed stored first, such as a payment
      // that has arrived.
      if (error instanceof Refusal) return error;
      throw error;
    }
  });
  if (outcome instanceof Refusal) throw outcome;
  return outcome.payload;
}

/** Keeps a reply for repeats, but no refusal: the next try may come with enough points. */
function keep(backend: Backend, { request, statusCode }: FastifyReply, payload: unknown): void {
  const id = toKeep.get(request);
  if (!id || statusCode >= 300) return;
  const asked = askedBy(request);
  keptReplies(backend).put({ id, status: statusCode, payload, at: backend.clock(), asked });
  toKeep.delete(request);
}

/**
 * Makes requests with this key do nothing from now on, in case one is still on its way. Gives the reply to an
 * earlier one, if there was any.
 */
export function refuseRepeats(
  backend: Backend,
  callerId: string,
  asked: Pick<FastifyRequest, "method" | "url">,
  key: string,
): unknown {
  const replies = keptReplies(backend);
  const id = replyId(callerId, asked, key);
  const kept = replies.get(id);
  const payload = { success: false, error_msg: "已取消", error: "taken_back" };
  replies.put({ id, status: 409, payload, at: backend.clock() });
  return kept?.payload;
}

const keptReplies = ({ store }: Backend) => store.collection<KeptReply>("kept_replies");

const replyId = (
  callerId: string,
  { method, url }: Pick<FastifyRequest, "method" | "url">,
  key: string,
) => [callerId, method, url, key].join(" ");

function begin(): Work {
  const ending = new AbortController();
  const done = new Promise<void>((resolve) =>
    ending.signal.addEventListener("abort", () => resolve()),
  );
  return { done, end: () => ending.abort() };
}

/** These fields may differ when a request is repeated: they describe the moment, not the request. */
const NOTES = new Set(["event_track_params", "user_ip_address"]);

const askedBy = ({ body }: FastifyRequest) =>
  createHash("sha256")
    .update(JSON.stringify(body, (key, value) => (NOTES.has(key) ? "" : value)) ?? "")
    .digest("base64");
