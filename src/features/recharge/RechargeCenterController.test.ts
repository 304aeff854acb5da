import { expect, it } from "vitest";
import { getNimboH5PayUrl } from "../../api/orders";
import { useTestServer } from "../../api/testServer";
import { orderTracker } from "../../services/payment/orderTracker";
import { RechargeCenterController } from "./RechargeCenterController";

const server = useTestServer({ samples: "people" });

it("stops offering the first recharge once it is paid", async () => {
  await server.signIn(0);
  const center = new RechargeCenterController();
  center.onOpen();
  await expect.poll(() => center.firstRecharge).toBeDefined();
  center.select(center.firstRecharge!);

  const { orderId, url } = await getNimboH5PayUrl(center.selected!.ruleId, "first");
  await fetch(`${url}/confirm`, { method: "POST" });
  await orderTracker.check(orderId);
  await expect.poll(() => center.firstRecharge).toBeUndefined();
  expect(center.selected).toBeUndefined();
  center.scope.end();
});
