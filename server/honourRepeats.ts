import { createHash } from "node:crypto";
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type { Backend } from "./Backend";
import { flawed, Refusal } from "./Refusal";

declare module "fastify" {
  interface FastifyContextConfig {
    /** Set for a GET that creates something, so that a repeated one gets the first reply. */
    isDeed?: boolean;
  }
}

const LONGEST_KEY = 100;

interface Expected {
  readonly id: string;
  readonly callerId: string;
  /** The database's `changes` when the request began. */
  readonly changes: number;
}

const toKeep = new WeakMap<FastifyRequest, Expected>();

/**
 * A successful request that is repeated with the same "Idempotency-Key" gets the first reply, and its work
 * isn't done again, unless it has changed nothing. A GET counts only with `isDeed`.
 *
 * With such a key, the changes that a route makes are stored in one transaction with its reply. If the route
 * awaits something, this holds only for what it does in `commit`.
 */
export function honourRepeats(app: FastifyInstance, backend: Backend): void {
  const { replies } = backend;
  const underWay = new Map<string, Promise<void>>();
  /** Each lets the repeats of a request go on. */
  const endings = new WeakMap<FastifyRequest, () => void>();

  app.addHook("preHandler", async (request, reply) => {
    const key = keyOf(request);
    if (!key) return;
    const callerId = backend.caller(request).id;
    const id = replyId(callerId, request, key);
    while (underWay.has(id)) await underWay.get(id);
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
    const answered = new Promise<void>((resolve) => endings.set(request, resolve));
    underWay.set(id, answered);
    void answered.then(() => underWay.delete(id));
    toKeep.set(request, { id, callerId, changes: replies.changes });
  });

  app.addHook("onRoute", (route) => {
    const { handler } = route;
    route.handler = function (request, reply) {
      const work = () => handler.call(this, request, reply);
      return toKeep.has(request) ? commit(backend, reply, work) : work();
    };
  });

  // This must stay the first `preSerialization` hook: only that one can run within the transaction
  // of `commit`.
  app.addHook("preSerialization", async (_request, reply, payload) => {
    keep(backend, reply, payload);
    return payload;
  });

  app.addHook("onSend", async (request) => endings.get(request)?.());
}

function keyOf(request: FastifyRequest): string | undefined {
  const key = request.headers["idempotency-key"];
  const isDeed = request.method !== "GET" || request.routeOptions.config.isDeed;
  if (!isDeed || typeof key !== "string") return undefined;
  if (key.length > LONGEST_KEY) throw flawed("too long: Idempotency-Key");
  return key;
}

/** If `deed` throws a `Refusal`, its changes stay, but no reply is kept. */
export function commit<T>(backend: Backend, reply: FastifyReply, deed: () => T): T {
  const outcome = backend.store.transaction(() => {
    try {
      const payload = deed();
      if (payload !== reply && !(payload instanceof Promise)) keep(backend, reply, payload);
      return { payload };
    } catch (error) {
      // Throwing the refusal here would undo what `deed` has stored, such as a payment.
      if (error instanceof Refusal) return error;
      throw error;
    }
  });
  if (outcome instanceof Refusal) throw outcome;
  return outcome.payload;
}

/** Errors aren't kept, as the next try may succeed. */
function keep(backend: Backend, { request, statusCode }: FastifyReply, payload: unknown): void {
  const expected = toKeep.get(request);
  if (!expected || statusCode >= 300 || expected.changes === backend.replies.changes) return;
  const { id, callerId } = expected;
  backend.replies.put({ id, callerId, status: statusCode, payload, asked: askedBy(request) });
  toKeep.delete(request);
}

/**
 * Keeps a refusal as the reply to the request `asked` with this `key`. Returns the reply kept before, if
 * any.
 */
export function refuseRepeats(
  backend: Backend,
  callerId: string,
  asked: Pick<FastifyRequest, "method" | "url">,
  key: string,
): unknown {
  const { replies } = backend;
  const id = replyId(callerId, asked, key);
  const kept = replies.get(id);
  const payload = { success: false, error_msg: "已取消", error: "taken_back" };
  replies.put({ id, callerId, status: 409, payload });
  return kept?.payload;
}

const replyId = (
  callerId: string,
  { method, url }: Pick<FastifyRequest, "method" | "url">,
  key: string,
) => [callerId, method, url, key].join(" ");

/** Fields whose values may differ in a repeat, as they describe the moment and not the request. */
const NOTES = new Set(["event_track_params", "user_ip_address"]);

const askedBy = ({ body }: FastifyRequest) =>
  createHash("sha256")
    .update(JSON.stringify(body, (key, value) => (NOTES.has(key) ? "" : value)) ?? "")
    .digest("base64");
