/*
 * Tells a client about accounts: its own with the phone number, another person's without it. The
 * handlers build on two helpers, withPhone for the caller's own record and countsOf for follows,
 * posts and likes. The same account also yields the generation quota, worked out from its points.
 */
import type { FastifyInstance } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { personRecord } from "../people/personRecord";
import { Refusal } from "../Refusal";
import { QUOTA_PER_POINT } from "./generation";

export function userRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, posts, relations, wallet } = backend;

  app.get("/api/v1/user/info", (request) => ok(withPhone(backend.caller(request))));

  app.get("/api/v1/users/profile", (request) => {
    const caller = backend.caller(request);
    return ok({ ...withPhone(caller), ...countsOf(caller) });
  });

  app.post("/api/v1/user/info/all", (request) => {
    const body = new Fields(request.body);
    // With is_me set, the body needs no user id: the account comes from the request itself.
    if (body.flag("is_me", false)) {
      const caller = backend.caller(request);
      return ok({ user_info: withPhone(caller), user_data: countsOf(caller) });
    }
    const visitor = backend.visitor(request);
    const account = accounts.get(body.text("be_user_id", 64));
    if (!account) throw new Refusal(404, "该用户不存在");
    // Nobody has to be signed in to look at a person; without a visitor the status is false.
    const followed_status = !!visitor && relations.isFollowing(visitor.id, account.id);
    // This count takes the visitor into account and, spread after countsOf below, replaces the
    // author's own total there.
    const post_count = posts.count({ visitorId: visitor?.id, authorIds: [account.id] });
    return ok({
      user_info: { ...personRecord(account), followed_status },
      user_data: { ...countsOf(account), post_count },
    });
  });

  app.post("/api/v1/user/limit/record", (request) => {
    const points = wallet.balance(backend.caller(request).id, "points");
    // The quota isn't stored: it is the points balance times QUOTA_PER_POINT, so it changes with
    // each payment.
    return ok({ available_quota: points * QUOTA_PER_POINT });
  });

  function countsOf({ id }: Account) {
    const totals = posts.totalsOf(id);
    return {
      user_id: id,
      followed_user_count: relations.followedBy(id).length,
      followed_be_user_count: relations.fansOf(id).length,
      post_count: totals.posts,
      like_count: totals.likes,
    };
  }
}

/**
 * Adds private fields to the public record, so pass it the caller's own account and no one else's.
 */
function withPhone(account: Account) {
  return {
    ...personRecord(account),
    id: account.id,
    phone: account.phone,
    created_at: new Date(account.createdAt).toISOString(),
  };
}
