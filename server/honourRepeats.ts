import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Backend } from "./Backend";

interface KeptReply {
  readonly id: string;
  readonly status: number;
  readonly payload: unknown;
  readonly at: number;
}

/** A phone may stay without a network, or switched off, for a while. */
const KEPT_MS = 30 * 24 * 60 * 60_000;
const LONGEST_KEY = 100;

/** A request repeated with its "Idempotency-Key" gets the first one's reply, and changes nothing again. */
export function honourRepeats(app: FastifyInstance, backend: Backend): void {
  const replies = backend.store.collection<KeptReply>("kept_replies");

  app.addHook("preHandler", async (request, reply) => {
    const id = idOf(request);
    const kept = id && replies.get(id);
    if (kept && backend.clock() - kept.at < KEPT_MS)
      return reply.code(kept.status).send(kept.payload);
  });

  // A refusal isn't kept: the next try may come with enough points.
  app.addHook("preSerialization", async (request, reply, payload) => {
    const id = idOf(request);
    if (id && reply.statusCode < 300 && !replies.get(id))
      replies.put({ id, status: reply.statusCode, payload, at: backend.clock() });
    return payload;
  });

  function idOf(request: FastifyRequest): string | undefined {
    const key = request.headers["idempotency-key"];
    if (typeof key !== "string" || key.length > LONGEST_KEY) return undefined;
    return [backend.caller(request).id, request.method, request.url, key].join(" ");
  }
}
