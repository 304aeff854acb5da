import { randomUUID } from "node:crypto";
import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { priceIn } from "../market/Market";
import { countsOf, type MarketScript, previewOf } from "../market/MarketScript";
import { pageOf } from "../pageOf";
import { flawed, Refusal } from "../Refusal";
import { checkImageUrls } from "../market/Uploads";

type OneScript = { Params: { id: string } };

/** Long series with their shots are several times as long as other requests may be. */
const LONGEST_CONTENT = 4 * 1024 * 1024;

const SORT_FIELDS = {
  created_at: "createdAt",
  price: "price",
  rating: "rating",
  download_count: "downloadCount",
} as const;

export function scriptMarketRoutes(app: FastifyInstance, backend: Backend): void {
  const { market } = backend;
  const scripts = backend.store.collection<MarketScript>("market_scripts");

  app.get("/api/v1/scripts", (request) => {
    const visitor = backend.visitor(request);
    const query = new Fields(request.query);
    const genre = query.optionalText("genre", 20);
    const onOffer = scripts
      .all()
      .filter((script) => script.isPublic && (!genre || script.genre === genre))
      .toReversed()
      .toSorted(orderIn(query));
    const { items, ...page } = pageOf(onOffer, query);
    return {
      items: items.map((script) => recordOf(script, visitor)),
      ...page,
      pages: Math.ceil(page.total / page.size),
    };
  });

  app.get<OneScript>("/api/v1/scripts/:id", (request) => {
    const visitor = backend.visitor(request);
    const found = market.find(scripts, request.params.id, visitor);
    const script = { ...found, viewCount: found.viewCount + 1 };
    scripts.put(script);
    const content = market.mayUse(script, visitor) ? script.content : {};
    const script_data = { ...previewOf(script), ...content };
    return ok({ ...recordOf(script, visitor), script_data });
  });

  app.post("/api/v1/scripts", { bodyLimit: LONGEST_CONTENT }, (request, reply) => {
    const caller = backend.caller(request);
    const now = backend.clock();
    const script: MarketScript = {
      ...detailsIn(new Fields(request.body)),
      id: randomUUID(),
      ownerId: caller.id,
      rating: 0,
      ratingCount: 0,
      downloadCount: 0,
      viewCount: 0,
      createdAt: now,
      updatedAt: now,
    };
    scripts.put(script);
    return reply.code(201).send(ok(recordOf(script, caller)));
  });

  app.post<OneScript>("/api/v1/scripts/:id/purchase", (request) => {
    const caller = backend.caller(request);
    const script = market.find(scripts, request.params.id, caller);
    return ok({
      order_id: market.buy(caller, script, script.title),
      script_id: script.id,
      amount: script.price,
      status: "completed",
    });
  });

  app.post<OneScript>("/api/v1/scripts/:id/download", (request) => {
    const caller = backend.caller(request);
    const found = market.find(scripts, request.params.id, caller);
    if (!market.mayUse(found, caller)) throw new Refusal(403, "购买后才能导入剧本");
    const script = { ...found, downloadCount: found.downloadCount + 1 };
    scripts.put(script);
    return ok({ script_data: script.content, download_count: script.downloadCount });
  });

  app.delete<OneScript>("/api/v1/scripts/:id", (request) => {
    const script = market.findOwn(scripts, request.params.id, backend.caller(request));
    // Whoever paid for it can still read it.
    if (market.sales(script) > 0) scripts.put({ ...script, isPublic: false });
    else scripts.delete(script.id);
    return ok();
  });

  function recordOf(script: MarketScript, visitor: Account | undefined) {
    return {
      id: script.id,
      user_id: script.ownerId,
      title: script.title,
      description: script.description,
      genre: script.genre,
      tags: script.tags,
      cover_image: script.coverUrl,
      is_public: script.isPublic,
      is_purchased: market.hasBought(visitor, script),
      price: script.price,
      rating: script.rating,
      rating_count: script.ratingCount,
      download_count: script.downloadCount,
      purchase_count: market.sales(script),
      view_count: script.viewCount,
      ...countsOf(script),
      created_at: new Date(script.createdAt).toISOString(),
      updated_at: new Date(script.updatedAt).toISOString(),
    };
  }
}

/** The newest first, unless told otherwise. */
function orderIn(query: Fields): (one: MarketScript, other: MarketScript) => number {
  const sort = query.optionalText("sort", 30) ?? "created_at";
  if (!Object.hasOwn(SORT_FIELDS, sort)) throw flawed("unknown order: sort");
  const field = SORT_FIELDS[sort as keyof typeof SORT_FIELDS];
  const direction = query.optionalText("order", 4) === "asc" ? 1 : -1;
  return (one, other) => direction * (one[field] - other[field]);
}

function detailsIn(body: Fields) {
  const coverUrl = body.optionalText("cover_image", 2000) || undefined;
  if (coverUrl) checkImageUrls([coverUrl]);
  return {
    title: body.text("title", 100),
    genre: body.text("genre", 20),
    description: body.text("description", 5000),
    content: contentIn(body),
    tags: body.texts("tags", { count: 50, length: 50 }),
    isPublic: body.flag("is_public", false),
    price: priceIn(body) ?? 0,
    ...(coverUrl && { coverUrl }),
  };
}

function contentIn(body: Fields): MarketScript["content"] {
  const content = body.json("script_data", LONGEST_CONTENT);
  if (typeof content === "object" && content && !Array.isArray(content))
    return content as MarketScript["content"];
  throw new Refusal(400, "缺少剧本内容");
}
