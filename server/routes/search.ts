import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { askedPage, pageOf } from "../pageOf";
import { personRecord } from "../people/personRecord";
import { CONTENT_TYPES, SCOPE } from "../posts/Post";
import { postRecords } from "../posts/postRecords";

const PEOPLE = "user";
const TABS = [PEOPLE, "video", "image_text", "image_set"] as const;

/** Posts, the most viewed first, and people by their names. */
export function searchRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, community, posts, relations } = backend;

  app.post("/api/v1/newPost/search/list/new", (request) => {
    const visitor = backend.visitor(request);
    const body = new Fields(request.body);
    const keyword = body.text("keyword", 100).trim();
    const tabs = body.someOf("tab_type_list", TABS) ?? TABS;
    const people = tabs.includes(PEOPLE) ? peopleNamed(keyword, visitor) : [];
    const contentTypes = CONTENT_TYPES.filter((type) =>
      tabs.some((tab) => tab === type.toLowerCase()),
    );
    const wanted = {
      keyword,
      contentTypes,
      scopes: body.someOf("type_list", [SCOPE.circle, SCOPE.home, SCOPE.both]),
      hiddenIds: community.hiddenFrom(visitor),
    };
    const found = contentTypes.length > 0 && posts.find(wanted, "mostViewed", askedPage(body));
    return ok({
      total_count: found ? found.total : people.length,
      items: found ? postRecords(backend, found.posts, visitor) : [],
      user_info_list: pageOf(people, body).items.map((person) => ({
        ...personRecord(person),
        followed_be_user_count: relations.fansOf(person.id).length,
        followed_status: !!visitor && relations.isFollowing(visitor.id, person.id),
      })),
    });
  });

  function peopleNamed(keyword: string, visitor: Account | undefined): Account[] {
    const hidden = new Set(community.hiddenFrom(visitor));
    const wanted = keyword.toLowerCase();
    return accounts
      .all()
      .filter(({ id, name }) => name.toLowerCase().includes(wanted) && !hidden.has(id));
  }
}
