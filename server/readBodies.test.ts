/*
 * Checks that costly JSON bodies are turned away early: first the counting function by itself,
 * then whole requests to the password login, where a long body needs a login and a nearly full
 * disk leaves room only for short ones.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { createServer } from "./createServer";
import { isModest } from "./readBodies";
import { noRoom } from "./Refusal";
import { Room } from "./storage/Room";

// Signs inside the first text's string don't count. The second has 20,001 objects, the third is
// one level deeper than the 20 allowed, and the last is a string that never closes, so the scan
// jumps to its end with two values counted.
it.each([
  ['{"a":"[[[[,,,,\\"[[[","b":[1,2]}', true],
  [`[${"{},".repeat(20_000)}{}]`, false],
  [`${"[".repeat(21)}${"]".repeat(21)}`, false],
  [`["${'\\"'.repeat(1_000_000)}`, true],
])("counts the values of a text without parsing it", (json, isTaken) => {
  expect(isModest(json)).toBe(isTaken);
});

it("reads long bodies only of people who are signed in", async () => {
  const app = createServer({ samples: "none" });
  const payload = { phone: "1".repeat(100_000) };
  const reply = await app.inject({ method: "POST", url: "/api/v2/login/password", payload });
  expect(reply.statusCode).toBe(401);
  await app.close();
});

it("takes only short texts once the disk is nearly full", async () => {
  const check = vi.spyOn(Room.prototype, "checkForText").mockImplementation(() => {
    throw noRoom();
  });
  onTestFinished(() => check.mockRestore());
  const app = createServer({ samples: "none" });
  const send = (length: number) => {
    const payload = { phone: "13900000001", password: "1".repeat(length) };
    return app.inject({ method: "POST", url: "/api/v2/login/password", payload });
  };
  // Nine characters get as far as the login, which answers 400. With 9000, the body exceeds 4096
  // bytes, so the room is checked first.
  expect([(await send(9)).statusCode, (await send(9000)).statusCode]).toEqual([400, 507]);
  await app.close();
});
