/*
 * Writes and reads cookies for the paths under /auth/v1. Scripts in the page can't read them, and
 * cookies set over https are sent back over https only.
 */
import type { FastifyReply, FastifyRequest } from "fastify";

export function setCookie(reply: FastifyReply, name: string, value: string): void {
  const secure = reply.request.protocol === "https" ? "; Secure" : "";
  reply.header("set-cookie", `${name}=${value}; Path=/auth/v1; HttpOnly; SameSite=Lax${secure}`);
}

export function cookieOf({ headers }: FastifyRequest, name: string): string | undefined {
  const cookie = headers.cookie?.split("; ").find((each) => each.startsWith(`${name}=`));
  return cookie?.slice(name.length + 1);
}
