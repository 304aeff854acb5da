import { expect, it } from "vitest";
import { createServer } from "./createServer";
import { isModest } from "./readBodies";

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
