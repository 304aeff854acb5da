import type { FastifyInstance } from "fastify";
import { assetRecord } from "../generation/Assets";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";

/** What people had made, for looking at, using again and deleting. */
export function assetRoutes(app: FastifyInstance, backend: Backend): void {
  const { assets, tasks } = backend;

  // The one list whose reply has no envelope.
  app.get("/api/v1/user-assets/list", (request) => {
    const { id } = backend.caller(request);
    const query = new Fields(request.query);
    const page = query.optionalInteger("page", { min: 1, max: 1_000_000 }) ?? 1;
    const limit = query.optionalInteger("limit", { min: 1, max: 100 }) ?? 20;
    tasks.settle();
    const all = assets.of(id, query.optionalText("asset_type", 10));
    const shown = all.slice((page - 1) * limit, page * limit);
    return { assets: shown.map(assetRecord), total: all.length, page, limit };
  });

  app.delete<{ Params: { id: string } }>("/api/v1/user-assets/:id", (request) => {
    assets.remove(backend.caller(request).id, request.params.id);
    return ok();
  });
}
