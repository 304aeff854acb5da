import { setTimeout } from "node:timers/promises";
import { afterAll, expect, it } from "vitest";
import { createServer } from "./createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "./sample/people";
import { testClient } from "./testClient";

let handled = 0;
const server = createServer({ hasDevCalls: true, samples: "people" });
server.post("/api/count", () => ({ handled: ++handled }));
server.post("/api/count-slowly", async () => {
  await setTimeout(20);
  return { handled: ++handled };
});
server.post("/api/refuse", (_, reply) => reply.code(400).send({ handled: ++handled }));
afterAll(() => server.close());

async function post(
  url: string,
  token: string | undefined,
  key: string,
  payload = {},
): Promise<number> {
  const headers = { authorization: `Bearer ${token}`, "idempotency-key": key };
  return (await server.inject({ method: "POST", url, headers, payload })).json().handled;
}

async function signIn(index: number): Promise<string> {
  const login = { phone: SAMPLE_PEOPLE[index]!.phone, password: SAMPLE_PASSWORD };
  return (await testClient(server).post("/api/v2/login/password", login)).data as string;
}

it("answers a repeated request as the first time, for the same person only, and forgets refusals", async () => {
  const tokens = await Promise.all([signIn(0), signIn(1)]);
  expect(await post("/api/count", tokens[0], "a")).toBe(1);
  expect(await post("/api/count", tokens[0], "a")).toBe(1);
  expect(await post("/api/count", tokens[0], "b")).toBe(2);
  expect(await post("/api/count", tokens[1], "a")).toBe(3);
  expect(await post("/api/refuse", tokens[0], "a")).toBe(4);
  expect(await post("/api/refuse", tokens[0], "a")).toBe(5);
});

it("does the work once for two requests at the same time", async () => {
  const token = await signIn(0);
  const twice = await Promise.all(["d", "d"].map((key) => post("/api/count-slowly", token, key)));
  expect(twice[0]).toBe(twice[1]);
});

it("refuses a known key with something else", async () => {
  const token = await signIn(0);
  await post("/api/count", token, "c", { title: "old" });
  const before = handled;
  expect(await post("/api/count", token, "c", { title: "new" })).toBeUndefined();
  expect(handled).toBe(before);
});
