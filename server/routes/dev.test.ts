/*
 * Checks who may use the development calls and that an ordered fault hits only as many requests as
 * asked. The server is created with these calls switched on.
 */
import { afterEach, beforeEach, expect, it } from "vitest";
import { createServer } from "../createServer";
import { testClient } from "../testClient";

let app: ReturnType<typeof createServer>;

beforeEach(() => {
  app = createServer({ hasDevCalls: true, samples: "none" });
});
afterEach(() => app.close());

// No code has been sent to this number, so 404 means that the request got past the check of its
// origin, and 403 that it didn't. The injected requests come from the loopback address unless a
// row says otherwise.
it.each([
  ["the machine itself", {}, 404],
  ["a page served here", { headers: { origin: "http://localhost:5173" } }, 404],
  ["another machine", { remoteAddress: "192.168.1.7" }, 403],
  ["a name made to point here", { headers: { host: "example.com" } }, 403],
  ["a proxy", { headers: { host: "localhost", "x-forwarded-proto": "https" } }, 403],
  ["a page of another site", { headers: { origin: "https://example.com" } }, 403],
  ["a page without an origin", { headers: { origin: "null" } }, 403],
])("answers %s with the right status", async (_, from, status) => {
  const reply = await app.inject({ url: "/dev/sms?phone=13900001234", ...from });
  expect(reply.statusCode).toBe(status);
});

it("makes the next requests to a path fail, then lets them pass", async () => {
  const client = testClient(app);
  const path = "/api/v2/login/phone/sms";
  const send = () => client.post(path, { phone: "13900001234" });
  // The fault is used up by two requests, and the third gets the usual answer.
  await client.post("/dev/faults", { path, status: 503, times: 2 });
  expect(await send()).toMatchObject({ status: 503, success: false });
  expect(await send()).toMatchObject({ status: 503 });
  expect(await send()).toMatchObject({ status: 200 });
});
