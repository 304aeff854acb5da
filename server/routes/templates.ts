/*
 * Lists template posts for a signed-in caller. The body gives the content types and the paging,
 * the post store does the search, and postRecords shapes what it finds for this caller.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { askedPosts } from "../pageOf";
import { postRecords } from "../posts/postRecords";

export function templateRoutes(app: FastifyInstance, backend: Backend): void {
  const { posts } = backend;

  app.post("/api/v1/newPost/template/list", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const contentTypes = body.someOf("content_type_list", ["IMAGE_SET", "VIDEO"]);
    // The same paging goes into the search and back out in the reply, so the client sees which
    // slice it got.
    const asked = askedPosts(body, 10);
    const wanted = { visitorId: caller.id, isTemplate: true, contentTypes } as const;
    const found = posts.find(wanted, "newest", asked);
    const items = postRecords(backend, found.posts, caller);
    return ok({ items, ...asked, total_count: found.total });
  });
}
