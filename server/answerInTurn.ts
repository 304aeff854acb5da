import type { ServerResponse } from "node:http";
import type { Socket } from "node:net";
import type { Readable, Writable } from "node:stream";
import { setImmediate as nextRound } from "node:timers/promises";
import type { FastifyInstance } from "fastify";

/**
 * Answers the requests of a connection one after another, and none once it is closed. Otherwise hundreds of
 * requests in one packet would hold up everybody else. Call this after the websocket plugin, which sets
 * `request.ws`.
 */
export function answerInTurn(app: FastifyInstance): void {
  const latest = new WeakMap<Socket, ServerResponse>();
  app.addHook("onRequest", async (request, reply) => {
    if (request.ws) return;
    const { socket } = request.raw;
    const former = latest.get(socket);
    latest.set(socket, reply.raw);
    if (!former || former.closed) return;
    await closing(former);
    await nextRound();
    if (socket.destroyed) reply.hijack();
  });
}

export const closing = (stream: Readable | Writable) =>
  new Promise((resolve) => void stream.once("close", resolve));
