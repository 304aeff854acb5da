/*
 * Drives `LiveSocket` with fake timers and with sockets that the tests open, feed and close by
 * hand. Each test starts with a new client, whose sockets gather in `sockets` and whose frames
 * gather in `heard`. `bind` creates the first socket and `letIn` completes its login; advancing
 * the timers then brings on timeouts, heartbeats and new attempts.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { environment } from "../api/environment";
import { LiveSocket } from "./LiveSocket";

class FakeSocket extends EventTarget {
  readonly sent: unknown[] = [];
  closed = false;

  constructor(readonly address: string) {
    super();
  }

  send = (text: string) => void this.sent.push(JSON.parse(text));
  /**
   * Only notes the call and fires no "close" event; the tests do that with `drop`.
   */
  close = () => void (this.closed = true);

  /**
   * Text goes out as it is, so that tests can also send frames that aren't JSON.
   */
  hear(frame: unknown) {
    const data = typeof frame === "string" ? frame : JSON.stringify(frame);
    this.dispatchEvent(new MessageEvent("message", { data }));
  }

  letIn() {
    this.dispatchEvent(new Event("open"));
    this.hear({ type: "auth_ok" });
  }

  /**
   * 1006 is the code that browsers give when a connection ends without a close frame.
   */
  drop(code = 1006) {
    this.dispatchEvent(Object.assign(new Event("close"), { code }));
  }
}

const LIN = { userId: "lin", token: "secret-of-lin" };
const CHEN = { userId: "chen", token: "secret-of-chen" };

/**
 * Any code other than 4401 counts as a lost connection, so the client keeps trying.
 */
const TOO_MANY_LINES = 4409;

let sockets: FakeSocket[];
let client: LiveSocket;
let heard: unknown[];
const newest = () => sockets.at(-1)!;

beforeEach(() => {
  vi.useFakeTimers();
  environment.apiRootUrl = "https://nimbo.test";
  sockets = [];
  heard = [];
  client = new LiveSocket((address) => {
    const socket = new FakeSocket(address);
    sockets.push(socket);
    return socket as unknown as WebSocket;
  });
  client.frames.listen((frame) => heard.push(frame));
});

it("sends its login in the first frame, never in the address", () => {
  client.bind(LIN);
  expect(() => client.send({})).toThrow("WSS 未连接");
  newest().letIn();
  expect(newest().address).toBe("wss://nimbo.test/ws/lin");
  expect(newest().sent).toEqual([{ type: "auth", token: "secret-of-lin" }]);
  expect(client.isConnected).toBe(true);
});

it.each([
  ["stays silent", []],
  ["has news at once", [{ type: "text" }]],
])("needs no confirmation of the login from a server that %s", (_, news) => {
  client.bind(LIN);
  newest().dispatchEvent(new Event("open"));
  for (const frame of news) newest().hear(frame);
  // Silence counts as acceptance after 1000 ms, news at once. The 10 s also cover the connect
  // timeout, which must not end an accepted connection.
  vi.advanceTimersByTime(10_000);
  expect([client.status, sockets.length, heard]).toEqual(["connected", 1, news]);
});

it("ignores frames for the former account", () => {
  client.bind(LIN);
  const [ofLin] = sockets;
  ofLin!.letIn();
  client.bind(CHEN);
  ofLin!.hear({ type: "text", content: "for lin" });
  // Code 4401 would lead to "disconnected" if the client still listened to the former socket.
  ofLin!.drop(4401);
  expect([ofLin!.closed, client.status, heard]).toEqual([true, "connecting", []]);

  newest().letIn();
  newest().hear({ type: "text", content: "for chen" });
  expect(heard).toEqual([{ type: "text", content: "for chen" }]);
  expect(sockets).toHaveLength(2);
});

it("waits longer after each failure, until a connection has lasted", () => {
  client.bind(LIN);
  // The wait is 2 s doubled per failure, with a limit of 20 s: the fifth would be 32 s. None of
  // these sockets gets connected, so the count of failures isn't reset in between.
  for (const wait of [2, 4, 8, 16, 20, 20]) {
    newest().drop(TOO_MANY_LINES);
    const tries = sockets.length;
    vi.advanceTimersByTime(wait * 1000 - 1);
    expect([client.status, sockets.length]).toEqual(["reconnecting", tries]);
    vi.advanceTimersByTime(1);
    expect(sockets).toHaveLength(tries + 1);
  }
  newest().letIn();
  // After 10 s of connection the count is 0 again, so the next wait is 2 s and not 20 s.
  vi.advanceTimersByTime(10_000);
  newest().drop();
  vi.advanceTimersByTime(2000);
  expect(client.status).toBe("connecting");
});

it("tries at once when the network is back, and only once", async () => {
  client.bind(LIN);
  newest().letIn();
  client.drop();
  expect(client.status).toBe("reconnecting");
  // The first `wake` moves on to "connecting" before the second runs, and that state ignores
  // "due". Hence one new socket, not two.
  const woken = Promise.all([client.wake(), client.wake()]);
  newest().letIn();
  await woken;
  expect([client.status, sockets.length]).toEqual(["connected", 2]);
});

it("checks on `wake` whether the connection still works", async () => {
  client.bind(LIN);
  newest().letIn();
  const alive = Promise.all([client.wake(), client.wake(), client.wake()]);
  // One frame answers all three calls, since they wait for the same count to return to 0.
  newest().hear({ type: "pong" });
  await alive;
  expect(sockets).toHaveLength(1);

  void client.wake();
  // After 3000 ms without an answer the socket is given up, and the same `wake` starts the next
  // attempt without the 2 s wait. The async variant lets the awaiting code run in between.
  await vi.advanceTimersByTimeAsync(3000);
  expect([client.status, sockets.length]).toEqual(["connecting", 2]);
});

it.each([
  ["never opens", () => {}, 10_000],
  ["has gone silent", () => newest().letIn(), 30_000],
])("gives up a socket that %s", (_, begin, after) => {
  client.bind(LIN);
  begin();
  vi.advanceTimersByTime(after - 1);
  expect(client.status).not.toBe("reconnecting");
  vi.advanceTimersByTime(1);
  expect(client.status).toBe("reconnecting");
});

it("doesn't reconnect after a refused login until it gets another one", () => {
  client.bind(LIN);
  newest().drop(4401);
  // "disconnected" ignores "due", so this opens no socket.
  void client.wake();
  vi.advanceTimersByTime(60_000);
  expect([client.status, sockets.length]).toEqual(["disconnected", 1]);
  client.bind({ ...LIN, token: "newer" });
  expect(client.status).toBe("connecting");
});

it("answers heartbeats and doesn't pass them on", () => {
  client.bind(LIN);
  newest().letIn();
  for (const frame of ["ping", { event: " PING " }, { type: "pong" }, "heartbeat", "你好", ""])
    newest().hear(frame);
  // The first frame sent is the login. Only the two pings get an answer, whatever their case,
  // spaces or field.
  expect(newest().sent.slice(1)).toEqual([{ type: "pong" }, { type: "pong" }]);
  expect(heard).toEqual(["你好", ""]);
});
