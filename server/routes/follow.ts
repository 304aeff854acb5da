/*
 * Answers the calls around following: starting and ending it, lists of people, private remarks,
 * and recommendations. Lists are first worked out as ids, in their final order, and then go
 * through `pageOfPeople`, which cuts the page and adds what ties the caller to each person. A
 * follow or unfollow changes the relation and reports it to `news` within one transaction.
 */
import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { pageOf } from "../pageOf";
import { personRecord } from "../people/personRecord";
import { countCharacters } from "../posts/countCharacters";
import { Refusal } from "../Refusal";

const FOLLOWING = 1;
const FANS = 2;
const LONGEST_REMARK = 12;

export function followRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, events, news, posts, relations, store } = backend;

  app.post("/api/v1/user/followed", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const followedId = body.text("be_user_id", 64);
    const follows = body.flag("status", true);
    // A refusal thrown by `follow` leaves the callback before `events.keep`, so a failed follow
    // leaves no event.
    store.transaction(() => {
      if (follows) follow(caller, followedId);
      else unfollow(caller, followedId);
      events.keep(body, caller.id);
    });
    // The state asked for, not whether anything changed: following somebody twice answers true
    // both times.
    return ok({ followed_status: follows });
  });

  app.post("/api/v1/user/followed/list", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const type = body.integer("type", { min: FOLLOWING, max: FANS });
    const ids = type === FANS ? relations.fansOf(caller.id) : relations.followedBy(caller.id);
    // Reverses in place, so `relations` has to hand out arrays that may be changed. Any other
    // `order_by` leaves the order as it is.
    if (body.optionalText("order_by", 50) === "created_at asc") ids.reverse();
    return ok(pageOfPeople(ids, caller, body));
  });

  app.post("/api/v1/user/followed/update/name", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const about = accounts.get(body.text("id", 64));
    if (!about) throw new Refusal(404, "该用户不存在");
    const name = body.text("be_user_name", 200);
    // The 200 above merely bounds the raw text; the limit people meet is 12, as `countCharacters`
    // counts.
    if (countCharacters(name) > LONGEST_REMARK) throw new Refusal(400, "备注名过长");
    relations.setRemark(caller.id, about.id, name);
    return ok();
  });

  app.post("/api/v1/user/followed/post/user/list", (request) => {
    const caller = backend.caller(request);
    // Filtered before the page is cut, so that people without videos leave no gaps in it. This
    // takes one count for each person followed.
    const ids = relations.followedBy(caller.id).filter((id) => hasVideos(id, caller));
    return ok(pageOfPeople(ids, caller, new Fields(request.body)));
  });

  app.post("/api/v1/user/followed/recommend/list", (request) => {
    const visitor = backend.visitor(request);
    // Without a visitor both sets are empty, and nobody is left out. A visitor is among the known,
    // so they are not recommended to themselves.
    const known = new Set(visitor && [visitor.id, ...relations.followedBy(visitor.id)]);
    const hidden = new Set(visitor && relations.hiddenFrom(visitor.id));
    const fans = relations.fanCounts();
    // Most fans first; somebody missing from `fans` counts as having 0. The sort is stable, so
    // equals keep the order of `accounts.all()`, and pages fit together as long as the data stays
    // the same.
    const ids = accounts
      .all()
      .map(({ id }) => id)
      .filter((id) => !known.has(id) && !hidden.has(id))
      .toSorted((a, b) => (fans.get(b) ?? 0) - (fans.get(a) ?? 0));
    return ok(pageOfPeople(ids, visitor, new Fields(request.body)));
  });

  function hasVideos(authorId: string, visitor: Account): boolean {
    return (
      posts.count({ visitorId: visitor.id, authorIds: [authorId], contentTypes: ["VIDEO"] }) > 0
    );
  }

  function follow(caller: Account, followedId: string): void {
    if (followedId === caller.id) throw new Refusal(400, "不能自己关注自己");
    if (!accounts.get(followedId)) throw new Refusal(404, "该用户不存在");
    // Checked ahead of the repeat below, so somebody hidden is refused even if already followed.
    if (relations.hiddenFrom(caller.id).has(followedId))
      throw new Refusal(403, "暂时无法关注该用户");
    // A repeated follow ends quietly here, so `news` hears of it once.
    if (relations.isFollowing(caller.id, followedId)) return;
    relations.follow(caller.id, followedId);
    news.follow(true, caller, followedId);
  }

  // Unlike `follow`, doesn't look the account up, so an unknown id is not refused here.
  function unfollow(caller: Account, followedId: string): void {
    relations.unfollow(caller.id, followedId);
    news.follow(false, caller, followedId);
  }

  function pageOfPeople(ids: string[], caller: Account | undefined, body: Fields) {
    // Cut before the accounts are looked up, which limits the work to one page. An id without an
    // account drops out afterwards, so a page can hold fewer people than ids.
    const page = pageOf(ids, body);
    const items = page.items
      .flatMap((id) => accounts.get(id) ?? [])
      .map((account) => ({
        ...personRecord(account),
        id: account.id,
        ...(caller && tiesOf(caller, account)),
      }));
    return { ...page, items };
  }

  function tiesOf(caller: Account, { id }: Account) {
    // Needed twice: following each other requires both directions. If the caller follows somebody
    // who doesn't follow back, this is true and `is_follow_each` false.
    const followed_status = relations.isFollowing(caller.id, id);
    return {
      remark_name: relations.remark(caller.id, id) ?? "",
      followed_status,
      is_follow_each: followed_status && relations.isFollowing(id, caller.id),
    };
  }
}
