/*
 * Tests the app's server as a whole, mostly through injected requests, and over a real socket
 * where the connection itself matters. Each test starts its own server and closes it at the end.
 * Those that need files work in their own subfolders of one temporary folder, which is removed
 * after the last test. Troubles such as a full disk or a killed server are brought about by
 * limiting the database or by leaving an upload half done.
 */
import Database from "better-sqlite3";
import { mkdirSync, mkdtempSync, readFileSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { type AddressInfo, connect } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { PassThrough } from "node:stream";
import { promisify } from "node:util";
import type { FastifyInstance } from "fastify";
import { afterAll, beforeAll, describe, expect, it, onTestFinished, vi } from "vitest";
import { createCampaignServer } from "./campaigns/createCampaignServer";
import { createServer } from "./createServer";
import { Tasks } from "./generation/Tasks";
import { Reviews } from "./posts/Reviews";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "./sample/people";
import { ObjectStorage } from "./storage/ObjectStorage";
import { openStore } from "./store";
import { testClient } from "./testClient";

let folder: string;

beforeAll(() => {
  folder = mkdtempSync(join(tmpdir(), "server-"));
});
afterAll(() => rmSync(folder, { recursive: true }));

describe("refusals", () => {
  const json = { "content-type": "application/json" };
  const url = "/api/v2/login/phone/sms";

  it.each([
    ["an unknown call", { url: "/api/v1/nothing" }, 404],
    ["broken JSON", { url, method: "POST", headers: json, payload: "{" }, 400],
    [
      "JSON too deep",
      { url, method: "POST", headers: json, payload: "[".repeat(3e4) + "]".repeat(3e4) },
      400,
    ],
    ["no body", { url, method: "POST", headers: json }, 400],
    [
      "a long body from a guest",
      { url, method: "POST", headers: json, payload: "1".repeat(2e6) },
      401,
    ],
    ["an address that can't be read", { url: "/api/%" }, 400],
    ["a host that no address has", { url: "/api/v1/nothing", headers: { host: "$`" } }, 400],
  ] as const)("come in the envelope for %s", async (_, request, status) => {
    const app = createServer({ samples: "none" });
    const reply = await app.inject(request);
    expect(reply.statusCode).toBe(status);
    // The pattern allows only Chinese characters and full-width commas, so an English message
    // passed on from a library would fail here.
    expect(reply.json()).toMatchObject({
      success: false,
      error_msg: expect.stringMatching(/^[\p{Script=Han}，]+$/u),
    });
    await app.close();
  });
});

it("keeps accounts and sign-ins over a restart, and no token or password in the clear", async () => {
  const dataDir = join(folder, "data");
  const login = { phone: SAMPLE_PEOPLE[0].phone, password: SAMPLE_PASSWORD };

  const before = createServer({ dataDir, samples: "people" });
  const { data: token } = await testClient(before).post("/api/v2/login/password", login);
  await before.close();

  // Latin-1 turns each byte into one character, so the binary database can be searched for plain
  // text.
  const file = readFileSync(join(dataDir, readdirSync(dataDir)[0]!), "latin1");
  // Finding the phone number shows that the search works on this file, which gives the two
  // negative checks below their meaning.
  expect(file).toContain(login.phone);
  expect(file).not.toContain(token);
  expect(file).not.toContain(login.password);

  // Without samples, the account can only come from the data folder.
  const after = createServer({ dataDir, samples: "none" });
  const info = await testClient(after).get("/api/v1/user/info", token);
  expect(info).toMatchObject({ status: 200, data: { phone: login.phone } });
  await after.close();
});

it("can be read while the disk is full, and goes on when there is room again", async () => {
  // The spy still calls the real method; it is here to catch the database that the server opens,
  // as the `this` of the first call.
  const opening = vi.spyOn(Database.prototype, "pragma");
  const app = createServer({ dataDir: join(folder, "full"), samples: "people", thinkingMs: 0 });
  const db = opening.mock.contexts[0] as Database.Database;
  opening.mockRestore();
  const { post } = testClient(app);
  const login = { phone: SAMPLE_PEOPLE[0].phone, password: SAMPLE_PASSWORD };
  const { data: token } = await post("/api/v2/login/password", login);
  // The description takes 2970 bytes in UTF-8, so a few posts soon use up the room that is left.
  const text = { title: "海", description: "海".repeat(990), content_type: "VIDEO", type: 2 };
  const film = { ...text, video_url: "/media/clips/city.mp4" };
  const publish = () => post("/api/v1/newPost/create", film, token);

  // SQLite doesn't go below the current size, so this forbids further growth. Pages that are
  // already there may still have room, which is why the loop publishes until a post is refused.
  db.pragma("max_page_count = 1");
  let answer = await publish();
  while (answer.status === 200) answer = await publish();
  expect(answer).toMatchObject({ status: 507, error_msg: "存储空间不足" });
  // Reading needs no new pages and must still work.
  expect(await post("/api/v1/newPost/tag/post/list", {}, token)).toMatchObject({ status: 200 });

  db.pragma("max_page_count = 1000000");
  expect(await publish()).toMatchObject({ status: 200 });
  await app.close();
});

it("goes on after work in the background has failed, as while another program locks the database", async () => {
  const told = vi.spyOn(console, "error").mockImplementation(() => {});
  onTestFinished(() => told.mockRestore());
  // Only the first call of each `settle` throws; later ones reach the real method. That makes two
  // logged errors in all, one for each class.
  for (const { prototype } of [Reviews, Tasks])
    vi.spyOn(prototype, "settle").mockImplementationOnce(() => {
      throw new Error("database is locked");
    });
  const app = createServer({ samples: "none" });
  await app.ready();
  await expect.poll(() => told.mock.calls).toHaveLength(2);
  await app.close();
});

it("keeps nothing of an upload in whose middle the server was killed", async () => {
  const dataDir = join(folder, "killed");
  const store = openStore(dataDir);
  // This stream stays open after "half", so the upload is still under way when the store closes.
  const bytes = new PassThrough();
  const upload = new ObjectStorage(store, Date.now).put("faces/half", "image/jpeg", bytes);
  bytes.write("half");
  const files = () => readdirSync(join(dataDir, "storage"));
  // The file must exist first, or finding none after the restart would prove nothing.
  await vi.waitFor(() => expect(files()).toHaveLength(1));
  store.close();

  const after = createServer({ dataDir, samples: "none" });
  await after.listen();
  expect(files()).toEqual([]);
  await after.close();
  bytes.end();
  // The first upload has lost its store and must fail rather than report success. Awaiting it also
  // keeps the rejection from going unhandled.
  await expect(upload).rejects.toThrow();
});

it("serves the built app, its pages by any address, and no page in place of a missing script", async () => {
  const webRoot = join(folder, "web");
  mkdirSync(join(webRoot, "assets"), { recursive: true });
  writeFileSync(join(webRoot, "index.html"), "<!doctype html>");
  // Long enough to be worth compressing, which the check for "br" relies on.
  writeFileSync(join(webRoot, "assets/app-1a2b.js"), "//".padEnd(5000, "x"));

  const app = createServer({ webRoot, samples: "none" });
  const get = (url: string, headers = {}) => app.inject({ url, headers });

  // "/apiary" begins like "/api" but isn't below it, so it must get the page.
  for (const url of ["/", "/post/7?from=share", "/apiary"]) {
    const page = await get(url);
    expect(page.body).toBe("<!doctype html>");
    expect(page.headers["cache-control"]).toBe("no-store");
  }
  const script = await get("/assets/app-1a2b.js", { "accept-encoding": "br" });
  expect(script.headers["cache-control"]).toContain("immutable");
  expect(script.headers["content-encoding"]).toBe("br");
  // A page sent in place of a missing script would be parsed as JavaScript by the browser, so
  // these must be plain 404s.
  for (const url of ["/assets/app-0000.js", "/api/v1/nothing", "/auth/x", "/dev"])
    expect((await get(url)).statusCode).toBe(404);
  await app.close();
});

it.each([
  ["the app's server", (app: FastifyInstance) => app],
  ["the campaigns' server", createCampaignServer],
])("%s works on one request of a connection at a time, and on none after", async (_, open) => {
  const main = createServer({ samples: "none" });
  const app = open(main);
  onTestFinished(async () => void (await Promise.all([main.close(), app.close()])));
  let [begun, running, most] = [0, 0, 0];
  let end: (() => void) | undefined;
  app.get("/slow", async () => {
    most = Math.max(most, ++running);
    begun++;
    // Holds the request open until the test calls `end`, so that overlapping requests would show
    // up in `most`.
    await new Promise<void>((resolve) => (end = resolve));
    running--;
    return "";
  });
  await app.listen({ host: "127.0.0.1", port: 0 });
  const { port } = app.server.address() as AddressInfo;
  const socket = connect(port, "127.0.0.1");
  // Sends five requests in one write, without waiting for any answer.
  socket.write("GET /slow HTTP/1.1\r\nHost: a\r\nUpgrade: x\r\n\r\n".repeat(5));
  // Lets the first request finish, which starts the second, and leaves that one hanging. The other
  // three are still waiting when the socket is destroyed.
  for (const count of [1, 2]) {
    await vi.waitFor(() => expect(begun).toBe(count));
    if (count === 1) end?.();
  }
  socket.destroy();
  const count = promisify(app.server.getConnections.bind(app.server));
  // Waits until the server itself has noticed the closed connection; only then may the second
  // request end.
  await vi.waitFor(async () => expect(await count()).toBe(0));
  end?.();
  // A full round trip on another connection gives a wrongly started third request time to be
  // counted.
  await fetch(`http://127.0.0.1:${port}/api/v1/nothing`);
  expect({ begun, most }).toEqual({ begun: 2, most: 1 });
});
