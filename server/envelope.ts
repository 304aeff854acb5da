/*
 * Shapes JSON replies: data on success, or on failure the status, message, code and extra details
 * that refusalFrom draws from the error.
 */
import type { FastifyReply, FastifyRequest } from "fastify";
import { refusalFrom } from "./Refusal";

export function ok(data?: unknown) {
  return { success: true, data };
}

export function replyWithFailure(error: unknown, request: FastifyRequest, reply: FastifyReply) {
  const { status, message, code, details } = refusalFrom(error, request);
  return reply.code(status).send({ success: false, error_msg: message, error: code, ...details });
}
