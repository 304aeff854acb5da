import { Socket } from "node:net";
import type { FastifyInstance } from "fastify";

/**
 * The host and connection of a browser on this machine, which a socket opened by `injectWS` doesn't have by
 * itself.
 */
export const FROM_HERE = { headers: { host: "localhost" }, socket: new Socket() };

/** Sends requests to a server in this process, for unit tests. */
export function testClient(app: FastifyInstance) {
  async function send(
    method: "GET" | "POST" | "DELETE",
    url: string,
    payload?: object,
    token?: string,
    once?: string,
  ) {
    const headers = {
      ...(token && { authorization: `Bearer ${token}` }),
      ...(once && { "idempotency-key": once }),
    };
    const reply = await app.inject({ method, url, headers, ...(payload && { payload }) });
    return { status: reply.statusCode, ...reply.json() };
  }

  return {
    get: (url: string, token?: string) => send("GET", url, undefined, token),
    post: (url: string, payload: object = {}, token?: string, once?: string) =>
      send("POST", url, payload, token, once),
    delete: (url: string, token?: string) => send("DELETE", url, undefined, token),
    /** Has an SMS code sent, and reads it as the phone's owner would. */
    async smsCode(phone: string): Promise<string> {
      await send("POST", "/api/v2/login/phone/sms", { phone });
      return (await send("GET", `/dev/sms?phone=${phone}`)).code;
    },
  };
}
