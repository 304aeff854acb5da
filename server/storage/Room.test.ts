/*
 * Sends for two people at once against the real disk of the temporary folder, with used bytes made
 * up from its size.
 */
import { statfsSync } from "node:fs";
import { tmpdir } from "node:os";
import { setImmediate as nextRound } from "node:timers/promises";
import { expect, it } from "vitest";
import { Room } from "./Room";

it("counts what a person is still sending, and leaves others their room", async () => {
  const { bsize, blocks } = statfsSync(tmpdir());
  const most = (bsize * blocks) / 4;
  const room = new Room(tmpdir(), (ownerId) => (ownerId === "lin" ? most - 100 : 0));
  // With 100 bytes left to lin, 60 fit, but a second 60 sent meanwhile would make 120. Once the
  // first is over, 60 fit again.
  const send = (ownerId: string) => room.take(ownerId, 60, () => nextRound("sent"));
  const [first, second, other] = await Promise.allSettled([send("lin"), send("lin"), send("chen")]);
  expect([first, other]).toMatchObject([{ value: "sent" }, { value: "sent" }]);
  expect(second).toMatchObject({ reason: { status: 507 } });
  expect(await send("lin")).toBe("sent");
});
