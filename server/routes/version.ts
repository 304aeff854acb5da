/*
 * Answers with a version list of one entry: the android platform with the backend's release
 * fields.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";

export function versionRoutes(app: FastifyInstance, backend: Backend): void {
  app.get("/api/v1/version/info", () =>
    ok({ version_list: [{ platform: "android", ...backend.release }] }),
  );
}
