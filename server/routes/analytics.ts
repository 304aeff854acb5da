/*
 * Takes in batches of analytics events, also from guests, and records when signed-in people begin
 * and end using the app. A period is stored without an end first, and the later call finds it
 * under the same key and stores it again with one.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { Refusal } from "../Refusal";

interface UsagePeriod {
  readonly id: string;
  readonly accountId: string;
  /** In the phone's time zone. */
  readonly start: string;
  readonly end?: string;
}

const LONGEST_BATCH = 200;
const KEPT_PERIODS = 100;

export function analyticsRoutes(app: FastifyInstance, backend: Backend): void {
  const { events, store } = backend;
  const periods = store.collection<UsagePeriod>("usage_periods");

  app.post("/api/v2/home/event/track", (request) => {
    const visitor = backend.visitor(request);
    const batch = new Fields(request.body).list("event_track_list", LONGEST_BATCH);
    // One transaction for the batch: if an event is refused, those before it aren't kept either.
    store.transaction(() => {
      for (const event of batch) events.keep(new Fields(event), visitor?.id);
    });
    return ok({});
  });

  app.post("/api/v1/user/activity/start", (request) => {
    const { id: accountId } = backend.caller(request);
    const body = new Fields(request.body);
    const period = { id: idOf(accountId, body), accountId, start: body.text("start", 30) };
    const former = periods.where("accountId", accountId);
    // Leaves the last 99, so that the new period makes 100. Of 120 former periods the first 21 go;
    // of 99 or fewer, none.
    for (const { id } of former.slice(0, 1 - KEPT_PERIODS)) periods.delete(id);
    periods.put(period);
    return ok();
  });

  app.post("/api/v1/user/activity/end", (request) => {
    const { id: accountId } = backend.caller(request);
    const body = new Fields(request.body);
    const period = periods.get(idOf(accountId, body));
    if (!period) throw new Refusal(404, "没有这段使用记录");
    periods.put({ ...period, end: body.text("end", 30) });
    return ok();
  });
}

/**
 * With the account in the key, a `uuid` can't lead to somebody else's period.
 */
const idOf = (accountId: string, body: Fields) => `${accountId}:${body.text("uuid", 64)}`;
