import type { FastifyInstance } from "fastify";
import { DIVISIONS } from "../people/divisions";
import { ok } from "../envelope";

const HOUSE_PROVINCE = "浙江";

export function divisionRoutes(app: FastifyInstance): void {
  app.get("/api/v2/home/division/list", () => ok(DIVISIONS));

  /** The server has no database of IP addresses. */
  app.get("/api/v1/geo/province", ({ ip }) => ok({ province: isNearby(ip) ? HOUSE_PROVINCE : "" }));
}

/** Whether the address is a loopback one, or a private IPv4 one. */
function isNearby(ip: string): boolean {
  return /^(::1$|(::ffff:)?(127|10|192\.168|172\.(1[6-9]|2\d|3[01]))\.)/.test(ip);
}
