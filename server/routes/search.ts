/*
 * Answers one search with posts, people or both, depending on the tabs asked for. The tabs are
 * first translated into content types; if none remain, the search for posts is skipped and the
 * people decide the total. A visitor without an account may search too, and then follows nobody.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { askedPosts, pageOf } from "../pageOf";
import { personRecord } from "../people/personRecord";
import { CONTENT_TYPES, OPEN_SCOPES } from "../posts/Post";
import { postRecords } from "../posts/postRecords";

const PEOPLE = "user";
const TABS = [PEOPLE, "video", "image_text", "image_set"] as const;

export function searchRoutes(app: FastifyInstance, backend: Backend): void {
  const { relations, search } = backend;

  app.post("/api/v1/newPost/search/list/new", (request) => {
    const visitor = backend.visitor(request);
    const body = new Fields(request.body);
    const query = { keyword: body.text("keyword", 100).trim(), visitorId: visitor?.id };
    const tabs = body.someOf("tab_type_list", TABS) ?? TABS;
    // Tab names are in small letters, so the types are lowered for the comparison. The tab `user`
    // stands for people and is handled separately.
    const contentTypes = CONTENT_TYPES.filter((type) =>
      tabs.some((tab) => tab === type.toLowerCase()),
    );
    // The second argument tells whether posts are searched too, which makes the choice of people
    // stricter: a match in the bio alone no longer counts.
    const people = tabs.includes(PEOPLE) ? search.findPeople(query, contentTypes.length > 0) : [];
    const scopes = body.someOf("type_list", OPEN_SCOPES);
    // Becomes `false` without a content tab. `total_count` then gives the number of people found
    // before paging; otherwise it counts posts, even when people are listed as well.
    const found =
      contentTypes.length > 0 &&
      search.findPosts(query, { contentTypes, ...(scopes && { scopes }) }, askedPosts(body));
    return ok({
      total_count: found ? found.total : people.length,
      items: found ? postRecords(backend, found.posts, visitor) : [],
      user_info_list: pageOf(people, body).items.map(({ person, fans }) => ({
        ...personRecord(person),
        followed_be_user_count: fans,
        followed_status: !!visitor && relations.isFollowing(visitor.id, person.id),
      })),
    });
  });
}
