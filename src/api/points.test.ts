/*
 * Covers the exchange of knowledge value for points and the records that it leaves. The first and
 * last tests run against the test server and compare balances before and after. The two between
 * them use made-up replies, for odd list shapes and for records without a usable id.
 */
import { beforeEach, expect, it, vi } from "vitest";
import {
  exchange,
  getExchangeRules,
  getKnowledgeRecord,
  getPointsRecord,
  RecordType,
} from "./points";
import { decided } from "./testDecision";
import { useTestServer } from "./testServer";
import { getAvailableQuotaPoints } from "./getAvailableQuotaPoints";

const server = useTestServer();
beforeEach(() => server.signIn(0));

it("turns knowledge value into points once, however often the request arrives", async () => {
  await server.signIn(1);
  const points = await getAvailableQuotaPoints();
  const { knowledge, availableQuota, remainingTimes } = (await getExchangeRules())[0]!;

  const once = decided();
  const result = await exchange(1, once);
  // The second call repeats the key, so it must return the first result and exchange nothing more;
  // the checks below would otherwise be off by one exchange.
  expect(await exchange(1, once)).toEqual(result);

  expect(await getAvailableQuotaPoints()).toBe(points + availableQuota);
  expect((await getExchangeRules())[0]?.remainingTimes).toBe(remainingTimes - 1);
  // Both records come from the one exchange: knowledge goes down here, and points go up in the
  // list read next.
  const spent = await getKnowledgeRecord(1, 1, RecordType.consume);
  expect(spent).toMatchObject({
    items: [{ changeAmount: -knowledge, lastQuota: result.balanceAfter }],
    hasMore: false,
  });
  // `lastQuota` counts in hundredths of a point: 50 points plus 20 gained are recorded as 7000.
  const gained = await getPointsRecord(1, 1);
  expect(gained).toMatchObject({
    items: [{ changeAmount: availableQuota, lastQuota: (points + availableQuota) * 100 }],
    hasMore: true,
  });
});

it("takes an empty list for an empty page, and a text for a failure", async () => {
  const fetched = vi.spyOn(globalThis, "fetch");
  // An empty array in place of the usual object means that there are no records, whereas text in
  // that place is an error.
  fetched.mockResolvedValueOnce(Response.json({ success: true, data: [] }));
  expect(await getPointsRecord(1, 10)).toEqual({ items: [], hasMore: false });
  fetched.mockResolvedValueOnce(Response.json({ success: true, data: "系统维护中" }));
  await expect(getPointsRecord(1, 10)).rejects.toThrow("响应格式错误");
});

it.each([undefined, 0])("tells records with the id %s apart, alike on each page", async (id) => {
  // The last two records are equal in every field, so their content alone can't tell them apart.
  const records = [10, 20, 20].map((change_amount) => ({
    id,
    change_amount,
    created_at: "2026-01-01",
  }));
  // Page 2 repeats the last two records of page 1. They have to get the same ids there, although
  // their positions differ.
  const pages = [records, records.slice(1)].map(async (item, index) => {
    vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json({ data: { item } }));
    return (await getPointsRecord(index + 1, 3)).items.map((record) => record.id);
  });
  const [first, second] = await Promise.all(pages);
  expect(new Set(first).size).toBe(3);
  expect(second).toEqual(first!.slice(1));
});

it("refuses a rule that is used up, and one that costs too much", async () => {
  await exchange(2, decided());
  // A new key makes this a new exchange, so it's the used-up rule that refuses it, not the
  // repeated request.
  await expect(exchange(2, decided())).rejects.toThrow("该档位已兑换");
  await server.signIn(2);
  await expect(exchange(3, decided())).rejects.toThrow("学识值不足");
});
