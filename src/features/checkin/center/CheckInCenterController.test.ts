/*
 * Checks the exchange total across two controllers, each loading the tiers afresh from the test
 * server.
 */
import { beforeEach, expect, it } from "vitest";
import { exchange } from "../../../api/points";
import { decided } from "../../../api/testDecision";
import { useTestServer } from "../../../api/testServer";
import { CheckInCenterController } from "./CheckInCenterController";

const server = useTestServer({ hasOwnCalls: false });
beforeEach(() => server.signIn(1));

async function seeTier() {
  const center = new CheckInCenterController();
  await center.refresh();
  return center.tiers[0]!;
}

it("remembers the total number of exchanges if the server sends only how many are left", async () => {
  const { id, remainingTimes } = await seeTier();
  await exchange(id, decided());
  // With 5 exchanges left at first, the second look gives 4 left and still a total of 5,
  // remembered outside the controllers.
  expect(await seeTier()).toMatchObject({
    remainingTimes: remainingTimes - 1,
    totalTimes: remainingTimes,
  });
});
