import type { FastifyInstance } from "fastify";
import { DIVISIONS } from "../divisions";
import { ok } from "../envelope";

export function divisionRoutes(app: FastifyInstance): void {
  app.get("/api/v2/home/division/list", () => ok(DIVISIONS));
}
