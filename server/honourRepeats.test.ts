import { afterAll, expect, it } from "vitest";
import { createServer } from "./createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "./sample/people";
import { testClient } from "./testClient";

let handled = 0;
const server = createServer();
server.post("/api/count", () => ({ handled: ++handled }));
server.post("/api/refuse", (_, reply) => reply.code(400).send({ handled: ++handled }));
afterAll(() => server.close());

async function post(url: string, token: string | undefined, key: string): Promise<number> {
  const headers = { authorization: `Bearer ${token}`, "idempotency-key": key };
  return (await server.inject({ method: "POST", url, headers })).json().handled;
}

it("answers a repeated request as the first time, for the same person only, and forgets refusals", async () => {
  const tokens = await Promise.all(
    SAMPLE_PEOPLE.slice(0, 2).map(async ({ phone }) => {
      const login = { phone, password: SAMPLE_PASSWORD };
      return (await testClient(server).post("/api/v2/login/password", login)).data as string;
    }),
  );
  expect(await post("/api/count", tokens[0], "a")).toBe(1);
  expect(await post("/api/count", tokens[0], "a")).toBe(1);
  expect(await post("/api/count", tokens[0], "b")).toBe(2);
  expect(await post("/api/count", tokens[1], "a")).toBe(3);
  expect(await post("/api/refuse", tokens[0], "a")).toBe(4);
  expect(await post("/api/refuse", tokens[0], "a")).toBe(5);
});
