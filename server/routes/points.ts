/*
 * Registers the endpoints for a caller's currency histories, for the exchange rules and for the
 * exchange itself. Each handler resolves the caller first, passes that id to the wallet or the
 * exchange service, and renames the fields of the result into the snake_case of the API. Limits
 * and balances are left to those services.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { pageOf } from "../pageOf";

/**
 * Each entry becomes a route of its own. The factor applies to the balance: 3 points leave as a
 * last_quota of 300, while 3 of knowledge stay 3.
 */
const RECORDS = [
  { path: "/api/v1/user/points/record", currency: "points", quotaPerUnit: 100 },
  { path: "/api/v1/user/knowledge/record", currency: "knowledge", quotaPerUnit: 1 },
] as const;

export function pointsRoutes(app: FastifyInstance, backend: Backend): void {
  const { exchanges, wallet } = backend;

  for (const { path, currency, quotaPerUnit } of RECORDS)
    app.post(path, (request) => {
      const { id } = backend.caller(request);
      const body = new Fields(request.body);
      const type = body.optionalText("record_type", 20);
      // Splits the rows from the paging fields, since the reply carries the rows as "item" and the
      // rest unchanged.
      const { items, ...page } = pageOf(wallet.history(id, currency, type), body);
      const item = items.map((record) => ({
        id: record.id,
        last_quota: record.balanceAfter * quotaPerUnit,
        created_at: new Date(record.createdAt).toISOString(),
        record_type: record.type,
        operation_type_description: record.description,
        change_amount: record.change,
      }));
      return ok({ ...page, item });
    });

  app.get("/api/v1/user/points/exchange/rules", (request) => {
    const rules = exchanges.rulesFor(backend.caller(request).id);
    return ok(
      rules.map(({ id, knowledge, points, remainingTimes, timesPerDay }) => ({
        id,
        knowledge,
        available_quota: points,
        remaining_times: remainingTimes,
        total_times: timesPerDay,
      })),
    );
  });

  app.post("/api/v1/user/points/exchange", (request) => {
    const { id } = backend.caller(request);
    const ruleId = new Fields(request.body).integer("rule_id", { min: 0, max: 1000 });
    const { knowledge, points, balanceAfter } = exchanges.exchange(id, ruleId);
    return ok({ balance_after: balanceAfter, gained_points: points, cost_knowledge: knowledge });
  });
}
