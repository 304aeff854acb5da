/*
 * Answers whether the server runs and which version package.json states, neither of them asking
 * who is calling.
 */
import type { FastifyInstance } from "fastify";
import about from "../../package.json" with { type: "json" };
import { ok } from "../envelope";

export function systemRoutes(app: FastifyInstance): void {
  app.get("/api/v1/system/health", () => ok({ status: "ok" }));
  app.get("/api/v1/system/version", () => ok({ version: about.version }));
}
