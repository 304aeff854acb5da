/*
 * Serves the lottery: prizes, recent winners, a person's own draws, the draw itself and a contact
 * to support. The handlers find the caller, ask `lottery` and `wallet` for the facts, and shape
 * them into the fields that the app reads. The home route joins what the prize, carousel and
 * record routes give singly, using the same helpers, so both views agree.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { COST_PER_DRAW, type Draw, PRIZES } from "../economy/Lottery";
import { officialAccount } from "../people/officialAccount";
import { pageOf } from "../pageOf";

const DRAWS_AT_HOME = 5;
const WINNERS = 20;
const GREETING = "您好，这里是澜朵官方客服。遇到问题或有建议，请直接留言，我们会尽快回复您。";

export function lotteryRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, directMessages, lottery, relations, wallet } = backend;

  app.post("/api/v1/draw/home", (request) => {
    const { id } = backend.caller(request);
    return ok({
      ...prizesFor(id),
      carousel_list: winners(),
      record_list: lottery.drawsOf(id).slice(0, DRAWS_AT_HOME).map(recordOf),
    });
  });

  app.get("/api/v1/draw/prizes", (request) => ok(prizesFor(backend.caller(request).id)));

  app.get("/api/v1/draw/carousel", (request) => {
    backend.caller(request);
    return ok({ items: winners() });
  });

  app.post("/api/v1/draw/records", (request) => {
    const draws = lottery.drawsOf(backend.caller(request).id);
    // Takes the items out of the page so that the raw draws are replaced by records while the
    // other page fields pass through.
    const { items, ...page } = pageOf(draws, new Fields(request.body));
    return ok({ ...page, items: items.map(recordOf) });
  });

  app.post("/api/v1/draw/draw", (request) => {
    const { id } = backend.caller(request);
    // Must run before the answer is built, as the remaining count and the balance there are to
    // include this draw.
    const draw = lottery.draw(id);
    return ok({
      prize: { id: draw.prizeId, name: draw.prizeName, type: typeOf(draw), value: draw.amount },
      reward: { amount: draw.amount },
      remaining_count: lottery.remainingDraws(id),
      knowledge_balance: wallet.balance(id, "knowledge"),
    });
  });

  // Someone who has blocked the official account still gets its id and name, but no greeting.
  app.post("/api/v1/draw/support", (request) => {
    const receiverId = backend.caller(request).id;
    const { id, name } = officialAccount(accounts);
    // Has no effect if the person has been greeted before.
    if (!relations.hasBlocked(receiverId, id))
      directMessages.add(id, {
        clientMessageId: `greeting-${receiverId}`,
        receiverId,
        type: "text",
        content: GREETING,
      });
    return ok({ support_user_id: id, support_user_name: name });
  });

  // A prize without `knowledge` is a physical one and has the value 0. For the others the value is
  // the second entry of `knowledge`. `sort` is the place in `PRIZES`.
  function prizesFor(accountId: string) {
    return {
      prizes: PRIZES.map(({ id, name, knowledge }, sort) => ({
        id,
        name,
        type: typeOf({ isPhysical: !knowledge }),
        value: knowledge?.[1] ?? 0,
        sort,
      })),
      cost_per_draw: COST_PER_DRAW,
      remaining_draw_count: lottery.remainingDraws(accountId),
    };
  }

  function winners() {
    // An account that is no longer found appears under the fallback name, which is masked like the
    // rest.
    return lottery.latestDraws(WINNERS).map(({ accountId, prizeName }) => ({
      nickname: maskedName(accounts.get(accountId)?.name ?? "用户"),
      prize_name: prizeName,
    }));
  }
}

function recordOf(draw: Draw) {
  return {
    id: draw.id,
    prize_name: draw.prizeName,
    type: typeOf(draw),
    created_at: new Date(draw.createdAt).toISOString(),
    reward_snapshot: { amount: draw.amount },
  };
}

/**
 * Asks for just this one field, so that `prizesFor` can use it for prizes nobody has drawn.
 */
const typeOf = ({ isPhysical }: Pick<Draw, "isPhysical">) => (isPhysical ? "physical" : "virtual");

/** Strangers see the winners, so only the first character of their names is sent. */
const maskedName = (name: string) => `${[...name][0]}**`;
