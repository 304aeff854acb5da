/*
 * Plays draws against the test server, then checks how replies of different shapes are read. The
 * first tests depend on the signed-in account and its balance; the later ones replace a single
 * `fetch` with a canned reply.
 */
import { beforeAll, expect, it, vi } from "vitest";
import { getCheckInInfo } from "./checkIn";
import {
  doDraw,
  getLotteryCarousel,
  getLotteryHome,
  getLotteryPrizes,
  getLotteryRecords,
  getSupport,
} from "./lottery";
import { decided } from "./testDecision";
import { useTestServer } from "./testServer";

const server = useTestServer();
beforeAll(() => server.signIn());

/**
 * Serves the next `fetch` only, so it belongs right before the request it is meant for.
 */
function answerOnce(reply: unknown): void {
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json(reply));
}

it("takes the cost, pays the prize, keeps the record, and stops after the day's draws", async () => {
  const { prizesInfo } = await getLotteryHome(1);
  // The rest of the test counts on exactly two draws: one is repeated below, one is new, and a
  // third is refused.
  expect(prizesInfo).toMatchObject({ costPerDraw: 100, remainingDraws: 2 });
  const before = (await getCheckInInfo()).knowledgeBalance!;
  const once = decided();

  const { prize, remainingDraws, balance } = await doDraw(once);
  expect(prizesInfo.prizes.map(({ id }) => id)).toContain(prize.id);
  expect(remainingDraws).toBe(1);
  // The cost goes and the prize comes: a prize of 50 leaves the balance 50 lower than before.
  expect(balance).toBe(before - 100 + prize.value);
  expect((await getLotteryRecords(1, 1)).items).toMatchObject([
    { prizeName: prize.name, prizeType: prize.type, amount: prize.value },
  ]);
  expect((await getLotteryCarousel())[0]).toEqual({ nickname: "林**", prizeName: prize.name });

  // The same decision again is the same draw, so one draw still remains.
  expect((await doDraw(once)).remainingDraws).toBe(1);
  await doDraw(decided());
  await expect(doDraw(decided())).rejects.toThrow("剩余抽奖机会已用完");
});

it("refuses a draw that the balance doesn't cover", async () => {
  await server.signIn(2);
  await expect(doDraw(decided())).rejects.toThrow("学识值不足");
  expect(await getSupport()).toMatchObject({ id: expect.any(String), name: "官方客服" });
});

it("reads the prizes as a bare list, with the cost beside it", async () => {
  // Listed against their `sort`, with two sets of field names and an amount given as text.
  // "AIRPODS" has to come out as physical by its name, although its type is 0.
  const data = [
    { id: 2, name: "AIRPODS", type: 0, sort: 2 },
    { prize_id: "1", prize_name: "50学识值", prize_type: 2, amount: "50", sort: 1 },
  ];
  answerOnce({ success: true, data, cost: 200, remaining_times: 0 });
  expect(await getLotteryPrizes()).toEqual({
    prizes: [
      { id: 1, name: "50学识值", type: "virtual", value: 50 },
      { id: 2, name: "AIRPODS", type: "physical", value: 0 },
    ],
    costPerDraw: 200,
    remainingDraws: 0,
  });
});

// The first row has no `prize` object, only flat fields. In the second the reward of 30 replaces
// the prize's own value of 10.
it.each([
  [{ prize_id: 7, prize_name: "耳机" }, { prize: { id: 7, type: "physical" } }],
  [
    { prize: { id: 1, value: 10 }, type: 2, reward: { amount: 30 }, balance_after: 5 },
    { prize: { id: 1, type: "virtual", value: 30 }, balance: 5, remainingDraws: undefined },
  ],
])("reads the drawn prize from %o", async (data, result) => {
  answerOnce({ data });
  expect(await doDraw(decided())).toMatchObject(result);
});

it("tells draws apart that have no ids", async () => {
  // The two entries are equal in content, so an id made from the content alone would clash.
  answerOnce({ success: true, data: { total: 2, items: [{ name: "盲盒" }, { name: "盲盒" }] } });
  const { items } = await getLotteryRecords(1, 20);
  expect(new Set(items.map(({ id }) => id)).size).toBe(2);
});
