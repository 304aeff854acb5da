/*
 * Lists the caller's assets in pages and removes single ones. Both calls pass on the id of the
 * caller's account, which comes from the login and not from the request's fields.
 */
import type { FastifyInstance } from "fastify";
import { type Asset, assetRecord } from "../generation/Assets";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";

export function assetRoutes(app: FastifyInstance, backend: Backend): void {
  const { assets, tasks } = backend;

  // Answers without the usual envelope, which `ok` makes.
  app.get("/api/v1/user-assets/list", (request) => {
    const { id } = backend.caller(request);
    const query = new Fields(request.query);
    const page = query.optionalInteger("page", { min: 1, max: 1_000_000 }) ?? 1;
    const size = query.optionalInteger("limit", { min: 1, max: 100 }) ?? 20;
    const type = query.optionalText("asset_type", 10) as Asset["type"] | undefined;
    // Has to come before the listing, so that whatever settling changes already shows in this page
    // and its total.
    tasks.settle();
    // An empty `asset_type` counts as none, which asks for assets of all types.
    const { items, total } = assets.of(id, { page, size }, type || undefined);
    return { assets: items.map(assetRecord), total, page, limit: size };
  });

  app.delete<{ Params: { id: string } }>("/api/v1/user-assets/:id", (request) => {
    assets.remove(backend.caller(request).id, request.params.id);
    return ok();
  });
}
