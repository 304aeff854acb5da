/*
 * Checks that drawSurely() names the right prize when the answer to a draw is lost or incomplete,
 * and that it doesn't mistake another draw's record for its own. The newest record on the test
 * server serves as the truth.
 */
import { beforeAll, expect, it, vi } from "vitest";
import { doDraw, getLotteryHome, getLotteryRecords } from "../../api/lottery";
import { decided } from "../../api/testDecision";
import { useTestServer } from "../../api/testServer";
import { drawSurely } from "./drawSurely";

const server = useTestServer();
beforeAll(() => server.signIn());

it("finds the prize if the answer is lost, but takes no other device's prize after a refusal", async () => {
  const { prizes } = (await getLotteryHome(1)).prizesInfo;
  await server.fail({ path: "/api/v1/draw/draw", lose_answer: true });
  const { prize } = await drawSurely(prizes, decided());
  const [record] = (await getLotteryRecords(1, 1)).items;
  expect(record).toMatchObject({ prizeName: prize.name });

  // Uses the day's last draw just before this one, as another device might.
  const send = globalThis.fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (...call) => {
    if (!String(call[0]).endsWith("/draw/draw")) return send(...call);
    // Restores fetch first, or the call of doDraw() would land in this mock again.
    vi.restoreAllMocks();
    await doDraw(decided());
    return send(...call);
  });
  // The other draw has left a new record, yet the refusal has to come through instead of that
  // prize.
  await expect(drawSurely(prizes, decided())).rejects.toThrow("剩余抽奖机会已用完");
});

it("finds the prize if the answer doesn't name it", async () => {
  // Another person, since the first has no draws left after the test above.
  await server.signIn(1);
  const { prizes } = (await getLotteryHome(1)).prizesInfo;
  const send = globalThis.fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (...call) => {
    const answer = await send(...call);
    // The draw does take place, but its answer is replaced by one without a prize.
    return String(call[0]).endsWith("/draw/draw") ? Response.json({ success: true }) : answer;
  });
  const { prize } = await drawSurely(prizes, decided());
  expect((await getLotteryRecords(1, 1)).items[0]).toMatchObject({ prizeName: prize.name });
});
