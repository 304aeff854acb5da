/*
 * Calls a Fastify app in tests through `inject`, without opening a port, and returns the status
 * and the reply's fields as one flat object.
 */
import { Socket } from "node:net";
import type { FastifyInstance } from "fastify";

/** What a real request has and one by `injectWS` lacks: a host and a connection. */
export const FROM_HERE = { headers: { host: "localhost" }, socket: new Socket() };

export function testClient(app: FastifyInstance) {
  async function send(
    method: "GET" | "POST" | "DELETE",
    url: string,
    payload?: object,
    token?: string,
    once?: string,
  ) {
    // Without a token or key, its header is left out altogether, as spreading undefined adds
    // nothing.
    const headers = {
      ...(token && { authorization: `Bearer ${token}` }),
      ...(once && { "idempotency-key": once }),
    };
    const reply = await app.inject({ method, url, headers, ...(payload && { payload }) });
    // The reply must be JSON, or this throws. A field named `status` in it would replace the HTTP
    // status.
    return { status: reply.statusCode, ...reply.json() };
  }

  return {
    get: (url: string, token?: string) => send("GET", url, undefined, token),
    post: (url: string, payload: object = {}, token?: string, once?: string) =>
      send("POST", url, payload, token, once),
    delete: (url: string, token?: string) => send("DELETE", url, undefined, token),
    async smsCode(phone: string): Promise<string> {
      await send("POST", "/api/v2/login/phone/sms", { phone });
      return (await send("GET", `/dev/sms?phone=${phone}`)).code;
    },
  };
}
