/*
 * Lets people browse, offer, buy, download and withdraw scripts. Browsing works without an
 * account, since `visitor` may be undefined, while the routes that change something start from
 * `backend.caller`. The rules live in `marketScripts` and `market`; the code here reads the input
 * and translates between the names of the API and those of the program. Records leave through
 * `recordOf`, which holds no content, so the content is added separately where a route gives it
 * out.
 */
import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { contentForBuyers } from "../market/contentForBuyers";
import { priceIn } from "../market/priceIn";
import {
  listed,
  type ListedScript,
  type MarketScript,
  previewOf,
  type ScriptDetails,
} from "../market/MarketScript";
import { pageOf } from "../pageOf";
import { flawed, Refusal } from "../Refusal";
import { checkImageUrls } from "../media/checkImageUrls";
import { buyWare } from "./purchases";
import { MOST_VALUES } from "../scripts/scriptFields";

type OneScript = { Params: { id: string } };

const LONGEST_CONTENT = 4 * 1024 * 1024;
/**
 * The 4 MiB hold for the entire body, so the title, the description and the other fields take
 * their share of it. Without this option Fastify would stop at its default of 1 MiB.
 */
const LONG_BODY = { bodyLimit: LONGEST_CONTENT, config: MOST_VALUES };

/**
 * Maps the names a client may sort by to the fields of a script. It is also the list of permitted
 * orders, as `sortingIn` refuses a name that isn't a key here.
 */
const SORT_FIELDS = {
  created_at: "createdAt",
  price: "price",
  rating: "rating",
  download_count: "downloadCount",
} as const;

export function scriptMarketRoutes(app: FastifyInstance, backend: Backend): void {
  const { market, marketScripts } = backend;

  app.get("/api/v1/scripts", (request) => {
    const visitor = backend.visitor(request);
    const query = new Fields(request.query);
    const genre = query.optionalText("genre", 20);
    const shown = marketScripts.shownTo(visitor, genre, ...sortingIn(query));
    // Splits the items from the figures of the page, which go out as they are. With a total of 41
    // and a size of 20, `pages` is 3; with no matches it is 0.
    const { items, ...page } = pageOf(shown, query);
    return {
      items: items.map((script) => recordOf(script, visitor)),
      ...page,
      pages: Math.ceil(page.total / page.size),
    };
  });

  app.get<OneScript>("/api/v1/scripts/:id", (request) => {
    const visitor = backend.visitor(request);
    const script = marketScripts.view(request.params.id, visitor);
    // Somebody who may not use the script gets the preview alone. For the others the content is
    // spread last, so its fields replace those of the preview with the same name.
    const content = market.mayUse(script, visitor) ? script.content : {};
    const script_data = { ...previewOf(script), ...content };
    return ok({ ...recordOf(listed(script), visitor), script_data });
  });

  app.post("/api/v1/scripts", LONG_BODY, (request, reply) => {
    const caller = backend.caller(request);
    const details = detailsIn(new Fields(request.body));
    // Comes after the details are read: a body refused there throws first and takes nothing from
    // the caller's pace.
    market.pace.take(caller.id);
    const script = marketScripts.offer(caller, details);
    reply.code(201);
    return ok(recordOf(listed(script), caller));
  });

  app.post<OneScript>("/api/v1/scripts/:id/purchase", (request) => {
    const caller = backend.caller(request);
    const script = marketScripts.find(request.params.id, caller);
    return ok({ script_id: script.id, ...buyWare(backend, request, script, script.title) });
  });

  app.post<OneScript>("/api/v1/scripts/:id/download", (request) => {
    const script = marketScripts.download(request.params.id, backend.caller(request));
    return ok({ script_data: script.content, download_count: script.downloadCount });
  });

  app.delete<OneScript>("/api/v1/scripts/:id", (request) => {
    marketScripts.withdraw(request.params.id, backend.caller(request));
    return ok();
  });

  // The record depends on who asks, because of `is_purchased`, so it can't be kept and reused for
  // another visitor. It takes a `ListedScript`, which is why full scripts pass through `listed`
  // before.
  function recordOf(script: ListedScript, visitor: Account | undefined) {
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
      episode_count: script.episodeCount,
      character_count: script.characterCount,
      tag_count: script.tags.length,
      created_at: new Date(script.createdAt).toISOString(),
      updated_at: new Date(script.updatedAt).toISOString(),
    };
  }
}

function sortingIn(query: Fields) {
  const sort = query.optionalText("sort", 30) ?? "created_at";
  // `Object.hasOwn` looks at the object's own keys. With the operator `in`, an inherited name such
  // as `toString` would pass as an order.
  if (!Object.hasOwn(SORT_FIELDS, sort)) throw flawed("unknown order: sort");
  // Exactly `asc` sorts upwards; a missing order or another word sorts downwards.
  const direction = query.optionalText("order", 4) === "asc" ? 1 : -1;
  return [SORT_FIELDS[sort as keyof typeof SORT_FIELDS], direction] as const;
}

function detailsIn(body: Fields): ScriptDetails {
  const coverUrl = body.optionalText("cover_image", 2000) || undefined;
  if (coverUrl) checkImageUrls([coverUrl]);
  return {
    title: body.text("title", 200),
    genre: body.text("genre", 20),
    description: body.text("description", 5000),
    content: contentIn(body),
    tags: body.texts("tags", { count: 50, length: 50 }),
    isPublic: body.flag("is_public", false),
    price: priceIn(body) ?? 0,
    coverUrl,
    projectId: body.optionalText("project_id", 64) || undefined,
  };
}

function contentIn(body: Fields): MarketScript["content"] {
  const content = body.json("script_data", LONGEST_CONTENT);
  // `typeof` gives "object" for null and for lists too, so both need their own check. A
  // `script_data` of `[]`, `null` or `"text"` ends in the refusal below.
  if (typeof content === "object" && content && !Array.isArray(content))
    return contentForBuyers(content as MarketScript["content"]);
  throw new Refusal(400, "缺少剧本内容");
}
