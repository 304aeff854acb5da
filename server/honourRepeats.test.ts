/*
 * Runs a real server on a temporary directory and sends it requests that repeat an
 * Idempotency-Key. Three small routes count how often their work is done, so a reply with an old
 * number shows that it was kept. A second connection to the same database lets the tests enlarge
 * kept replies, make chosen writes fail and count rows. The tests share the server, the database
 * and the counter, so they use different keys.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, it, vi } from "vitest";
import { createServer } from "./createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "./sample/people";
import { openStore } from "./store";
import { testClient } from "./testClient";

/**
 * The first test expects exact numbers from 1 on, so it must run before the others that count.
 */
let handled = 0;
const dataDir = mkdtempSync(join(tmpdir(), "repeats-"));
const server = createServer({ dataDir, samples: "people" });
const client = testClient(server);
const { db } = openStore(dataDir);
/** Changes something, since only then a reply is kept. */
const change = () => signIn(0);
// As this handler is async, commit sees only a promise and keeps nothing; the reply is kept in the
// preSerialization hook.
server.post("/api/count", async () => {
  await change();
  return { handled: ++handled };
});
server.post("/api/look", () => ({ handled: ++handled }));
server.post("/api/refuse", (_, reply) => reply.code(400).send({ handled: ++handled }));
// The directory goes last, since the server and the second connection both have the database open
// in it.
afterAll(async () => {
  await server.close();
  db.close();
  rmSync(dataDir, { recursive: true });
});

/**
 * An error reply has no handled, so the result is then undefined, whatever the type says. The test
 * of refused keys relies on this.
 */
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
  return (await client.post("/api/v2/login/password", login)).data as string;
}

it("answers a repeated request as the first time, for the same person only, and forgets refusals", async () => {
  const tokens = await Promise.all([signIn(0), signIn(1)]);
  expect(await post("/api/count", tokens[0], "a")).toBe(1);
  expect(await post("/api/count", tokens[0], "a")).toBe(1);
  expect(await post("/api/count", tokens[0], "b")).toBe(2);
  // The id of a kept reply begins with the caller's id, so the same key from someone else is new.
  expect(await post("/api/count", tokens[1], "a")).toBe(3);
  // The URL is part of the id too, so the key "a" is still unused here.
  expect(await post("/api/refuse", tokens[0], "a")).toBe(4);
  expect(await post("/api/refuse", tokens[0], "a")).toBe(5);
});

it("keeps no reply to a request that has changed nothing, and of each person's only the latest", async () => {
  const token = await signIn(0);
  const [first, second] = [
    await post("/api/look", token, "h"),
    await post("/api/look", token, "h"),
  ];
  expect(second).toBe(first + 1);

  const oldest = await post("/api/count", token, "i");
  const latest = await post("/api/count", token, "j");
  // The ids end with a space and the key, which is what LIKE looks for. Each of the two replies
  // grows to 6,000,000 characters, so that they can't both stay once another is kept.
  db.exec(
    `UPDATE documents SET body = json_set(body, '$.payload.text', printf('%.*c', 6000000, 'a'))
     WHERE collection = 'kept_replies' AND (id LIKE '% i' OR id LIKE '% j')`,
  );
  await post("/api/count", token, "k");
  // The kept one is asked for first, because the request with "i" does its work anew and stores
  // one more reply.
  expect(await post("/api/count", token, "j")).toBe(latest);
  expect(await post("/api/count", token, "i")).not.toBe(oldest);
});

it("does the work once for two requests at the same time", async () => {
  const token = await signIn(0);
  // The second request waits in the preHandler hook until the first is answered, and then finds
  // its reply. Work done twice would give two different numbers.
  const twice = await Promise.all(["d", "d"].map((key) => post("/api/count", token, key)));
  expect(twice[0]).toBe(twice[1]);
});

it("refuses a known key that comes with another body, and a key that is too long", async () => {
  const token = await signIn(0);
  await post("/api/count", token, "c", { title: "old" });
  const before = handled;
  expect(await post("/api/count", token, "c", { title: "new" })).toBeUndefined();
  // A key may have 100 characters, so 101 is the shortest that is refused.
  expect(await post("/api/count", token, "c".repeat(101))).toBeUndefined();
  expect(handled).toBe(before);
});

it("places one membership order for one key, though it is asked for by GET", async () => {
  const headers = { authorization: `Bearer ${await signIn(0)}`, "idempotency-key": "e" };
  // For a GET, the key counts only if the route sets isDeed.
  const order = () => server.inject({ url: "/api/v1/order/h5/url?tier=pro&period=year", headers });
  const { data } = (await order()).json();
  expect((await order()).json().data.order_id).toBe(data.order_id);
});

/**
 * The trigger belongs to the database and not to the connection, so it also stops the server's
 * write. It and the mock are removed before the status is checked, so that a failed expectation
 * doesn't leave them to later tests.
 */
async function stopAt(write: string, ask: () => Promise<{ status: number }>): Promise<void> {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  db.exec(`CREATE TRIGGER stop BEFORE ${write} BEGIN SELECT RAISE(ABORT, 'stopped'); END`);
  const { status } = await ask();
  db.exec("DROP TRIGGER stop");
  log.mockRestore();
  expect(status).toBe(500);
}

const count = (rows: string) => db.prepare(`SELECT count(*) FROM ${rows}`).pluck().get() as number;

const POST = {
  title: "纸雕小镇",
  description: "冬天",
  content_type: "IMAGE_SET",
  cover_url: "/media/art/1.svg",
  type: 0,
};

// The last item of a row is the table, with its condition if need be, in which the route's product
// is counted.
it.each([
  ["/api/v1/newPost/create", POST, "posts"],
  [
    "/api/v1/universal-ai/generate-image",
    { prompt: "海", width: 64, height: 64, n: 1 },
    "documents WHERE collection = 'assets'",
  ],
])("keeps nothing of %s without its reply", { timeout: 30_000 }, async (url, body, made) => {
  const token = await signIn(0);
  const ask = () => client.post(url, body, token, "f");
  const before = count(made);
  // The reply can't be stored, and what the route has made must vanish with it, as both belong to
  // one transaction.
  await stopAt("INSERT ON documents WHEN NEW.collection = 'kept_replies'", ask);
  // The first of these two does the work and the second gets the kept reply. Three requests in all
  // thus add one row.
  expect(await ask()).toEqual(await ask());
  expect(count(made)).toBe(before + 1);
});

it("deletes a post when its withdrawal is repeated after getting only halfway", async () => {
  const token = await signIn(0);
  const before = count("posts");
  await client.post("/api/v1/newPost/create", POST, token, "g");
  // once holds the key with which the post was created, not the post's id.
  const withdraw = () => client.post("/api/v1/newPost/withdraw", { once: "g" }, token);
  await stopAt("DELETE ON posts", withdraw);
  // The failed attempt must have left enough behind for this one to find the post and delete it.
  expect((await withdraw()).status).toBe(200);
  expect(count("posts")).toBe(before);
});
