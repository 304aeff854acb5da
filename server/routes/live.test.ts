/*
 * Runs the live connection against a real server object with the sample people: logging in, pushed
 * news, direct messages, read marks, dead lines and notifications. Before each test a new server
 * starts and three people log in over HTTP. The connect helper then opens a socket, sends the
 * login token as its first frame and collects what arrives. Tests wait for "auth_ok" before they
 * count on a line being served.
 */
import { once } from "node:events";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { WebSocket } from "ws";
import { createServer } from "../createServer";
import { SAMPLE_PASSWORD, SAMPLE_PEOPLE } from "../sample/people";
import { FROM_HERE, testClient } from "../testClient";

const [lin, chen, su] = SAMPLE_PEOPLE;
type Person = (typeof SAMPLE_PEOPLE)[number];

let app: ReturnType<typeof createServer>;
let client: ReturnType<typeof testClient>;
let tokens: Map<Person, string>;

beforeEach(async () => {
  app = createServer({ hasDevCalls: true, samples: "people" });
  client = testClient(app);
  tokens = new Map();
  for (const person of [lin, chen, su]) {
    const body = { phone: person.phone, password: SAMPLE_PASSWORD };
    tokens.set(person, (await client.post("/api/v2/login/password", body)).data);
  }
});
afterEach(() => {
  // Comes before closing the app, so that faked timers don't leak into the next test even when one
  // fails midway.
  vi.useRealTimers();
  return app.close();
});

/** `heard` holds the frames that have arrived since the last `next`. */
async function connect(person: Person, token = tokens.get(person)) {
  const heard: Record<string, unknown>[] = [];
  const listen = (socket: WebSocket) =>
    socket.on("message", (data) => heard.push(JSON.parse(String(data))));
  // The listener is attached through onInit, before the socket opens, so not even the earliest
  // frame is missed.
  const socket = await app.injectWS(`/ws/${person.id}`, FROM_HERE, { onInit: listen });
  // A browser answers pings by itself.
  const answer = () => socket.pong();
  socket.on("ping", answer);
  // Set up before the login is sent, so a line that is shut at once still yields its close code.
  const closed = once(socket, "close").then(([code]) => code as number);
  const send = (frame: object) => socket.send(JSON.stringify(frame));
  // Waits for a frame of this type, then empties `heard` and returns the first match. Frames of
  // other types that came in by then are thrown away, so a later check that `heard` is empty
  // covers only what came afterwards.
  const next = async (type: string) => {
    await expect.poll(() => heard.some((frame) => frame.type === type)).toBe(true);
    return heard.splice(0).find((frame) => frame.type === type);
  };
  send({ type: "auth", token });
  // The socket stays open but no longer answers pings, as when a device drops off the network.
  const fallSilent = () => socket.off("ping", answer);
  return { heard, closed, send, next, fallSilent, stopReading: () => socket.pause() };
}

/**
 * With content alone the person's line gets a "text" frame; the notification test sends a title,
 * body and route along and gets a "notification" instead.
 */
const push = (person: Person, content = "新消息") =>
  client.post("/dev/push", { user_id: person.id, content });

/**
 * Builds a valid text message, with `changes` overriding single fields. The `client_message_id`
 * stays "m1" unless changed, so sending the same call twice means a resend.
 */
const message = (receiver: Person, changes: object = {}) => ({
  type: "text",
  content: {
    message_content: {
      message_type: "15",
      client_message_id: "m1",
      receiver_id: receiver.id,
      dm_message_type: "text",
      dm_message_content: "在吗",
      ...changes,
    },
  },
});

// The tokens are wrapped in functions, as the map is filled only in beforeEach, after this table
// has been built.
it.each([
  ["another person's login", () => tokens.get(chen)],
  ["a made-up login", () => "made-up"],
  ["no login", () => ""],
])("shuts out %s, and tells it nothing", async (_, token) => {
  const stranger = await connect(lin, token());
  // News goes out while the stranger's line may still be open, so the empty `heard` below shows
  // that none of it leaked.
  await push(lin);
  expect(await stranger.closed).toBe(4401);
  expect(stranger.heard).toEqual([]);
});

it("tells a person of their news only, until their login ends", async () => {
  const [ofLin, ofChen] = [await connect(lin), await connect(chen)];
  await Promise.all([ofLin.next("auth_ok"), ofChen.next("auth_ok")]);
  await push(lin);
  expect(await ofLin.next("text")).toEqual({
    type: "text",
    content: { to_user_id: lin.id, message_type: 6, user_id: "", title: "通知" },
  });
  // Ends the login on the server while the line is still open. The next push must then close the
  // line instead of reaching it.
  await client.post("/dev/expire", { phone: lin.phone });
  await push(lin);
  expect(await ofLin.closed).toBe(4401);
  expect([...ofLin.heard, ...ofChen.heard]).toEqual([]);
});

it("passes a message on once, under its sender's true name", async () => {
  const [ofLin, ofChen, ofSu] = [await connect(lin), await connect(chen), await connect(su)];
  await Promise.all([ofLin, ofChen, ofSu].map((line) => line.next("auth_ok")));

  ofLin.send(message(chen));
  const ack = await ofLin.next("send_message_ack");
  expect(ack).toMatchObject({ success: true, is_duplicate: false, client_message_id: "m1" });
  const sent = { sender_id: lin.id, receiver_id: chen.id, content: "在吗" };
  expect(await ofChen.next("new_message")).toMatchObject({ data: { message: sent } });

  // The same `client_message_id` again: the sender gets a second acknowledgement, but Chen must
  // not get a second message.
  ofLin.send(message(chen));
  expect(await ofLin.next("send_message_ack")).toMatchObject({ success: true, is_duplicate: true });
  // A new message id, so the refusal can come only from the `sender_id`, which names Su while the
  // line belongs to Lin.
  ofLin.send(message(chen, { client_message_id: "m2", sender_id: su.id }));
  expect(await ofLin.next("send_message_ack")).toMatchObject({
    success: false,
    code: "forged_sender",
    client_message_id: "m2",
  });
  // Chen's list was emptied when the first message was taken out, so it would show a repeated or
  // forged one. Su, who has no part in this, has heard nothing since logging in.
  expect([...ofChen.heard, ...ofSu.heard]).toEqual([]);
});

// Only an upload on this server passes, here with its size as a fragment. A foreign host fails,
// and so does one without a scheme, even though its path looks like an upload. So does a path that
// climbs out of the uploads with "..".
it.each([
  ["/media/storage/nimbo-uploads/uploads/lin/a.png#30x40", true],
  ["https://tracker.test/a.png", false],
  ["//tracker.test/media/storage/nimbo-uploads/a.png", false],
  ["/media/storage/nimbo-uploads/../../pictures/sea.webp", false],
])("passes on a picture at %s: %s", async (address, isPassedOn) => {
  const ofLin = await connect(lin);
  await ofLin.next("auth_ok");
  ofLin.send(message(chen, { dm_message_type: "image", dm_message_content: address }));
  expect(await ofLin.next("send_message_ack")).toMatchObject({ success: isPassedOn });
});

it("takes the unread mark away on all of a reader's devices, and on nobody else's", async () => {
  // Two lines of the same person stand for two devices, and Lin's line is the control.
  const [phone, tablet, ofLin] = [await connect(chen), await connect(chen), await connect(lin)];
  await Promise.all([phone, tablet, ofLin].map((line) => line.next("auth_ok")));
  ofLin.send(message(chen));
  // The acknowledgement carries the conversation and the message's `seq`, which the read call
  // needs to say how far Chen has read.
  const { data: sent } = (await ofLin.next("send_message_ack"))!;
  const { conversation_id, seq } = sent as { conversation_id: string; seq: number };

  const read = { read_seq: seq };
  const path = `/api/v1/dm/conversations/${conversation_id}/read`;
  await client.post(path, read, tokens.get(chen));
  const data = { conversation_id, ...read, unread_count: 0 };
  for (const line of [phone, tablet])
    expect(await line.next("conversation_read")).toEqual({ type: "conversation_read", data });
  expect(ofLin.heard).toEqual([]);
});

it("answers a malformed frame with an error, and goes on", async () => {
  const ofLin = await connect(lin);
  await ofLin.next("auth_ok");
  // An array isn't a frame at all, and the second has a known type but no content. Both must be
  // answered without closing the line, which the ping below then proves.
  for (const frame of [[], { type: "text" }]) {
    ofLin.send(frame);
    expect(await ofLin.next("error")).toMatchObject({ message: expect.any(String) });
  }
  ofLin.send({ type: "ping" });
  expect(await ofLin.next("pong")).toBeDefined();
});

it("ends a dead connection, even the newest one, and no other", async () => {
  // Only the interval functions are faked, since expect.poll and the sockets need the other timers
  // to run. It happens before the first connection, so that an interval started for one can be
  // driven by hand.
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval"] });
  const lines: Awaited<ReturnType<typeof connect>>[] = [];
  // Connects one after another, so the last entry is surely the newest line.
  for (let count = 0; count < 12; count++) lines.push(await connect(lin));
  await Promise.all(lines.map((line) => line.next("auth_ok")));

  // Takes the newest line out of `lines` and stops its pongs, which leaves 11 of 12 that must
  // survive.
  lines.pop()!.fallSilent();
  const speak = (line: Awaited<ReturnType<typeof connect>>) => {
    line.send({ type: "ping" });
    return line.next("pong");
  };
  for (let time = 0; time < 3; time++) {
    // Three rounds of 15 seconds give the server time to ping, miss the answer and end the silent
    // line, while the others keep answering in between.
    vi.advanceTimersByTime(15_000);
    // Asks twice: by the second answer, each socket's reply to the server's ping has surely arrived.
    await Promise.all(lines.map(speak));
    await Promise.all(lines.map(speak));
  }
  await expect.poll(() => app.websocketServer.clients.size).toBe(lines.length);
  // The survivors must still be registered for news, not merely open.
  await push(lin);
  await Promise.all(lines.map((line) => line.next("text")));
});

it("ends a connection that sends and never reads", async () => {
  const ofLin = await connect(lin);
  await ofLin.next("auth_ok");
  ofLin.stopReading();
  // As the client is paused, the server's answers stay unread and pile up. The server has to give
  // the line up, until no client is left.
  for (let count = 0; count < 20_000; count++) ofLin.send({});
  await expect.poll(() => app.websocketServer.clients.size).toBe(0);
});

it("sends a notification with the page that a tap opens", async () => {
  const ofLin = await connect(lin);
  await ofLin.next("auth_ok");
  // toEqual compares the whole frame, so the plain `content` sent along must not turn up in it.
  const wanted = { title: "有人赞了你", body: "去看看", route: "/messages/likes?id=1" };
  await client.post("/dev/push", { user_id: lin.id, content: "新消息", ...wanted });
  expect(await ofLin.next("notification")).toEqual({ type: "notification", ...wanted });
});

it("tells all devices of a person when one of them has read the news", async () => {
  // Comes before the devices connect, so there is unread news to look at and neither line has a
  // frame of it.
  await push(lin);
  const devices = [await connect(lin), await connect(lin)];
  await Promise.all(devices.map((device) => device.next("auth_ok")));
  const list = { message_type_list: [6] };
  await client.post("/api/v1/user/message/list", list, tokens.get(lin));
  for (const device of devices) await device.next("notices_changed");
  await client.post("/api/v1/user/message/list", list, tokens.get(lin));
  // Works as an end marker: had the second look been announced, its frame would stand beside this
  // push's "text" in `heard`.
  await push(lin, "又一条");
  // The second look at the list changed nothing, so it wasn't announced.
  for (const { heard } of devices)
    await expect.poll(() => heard.map(({ type }) => type)).toEqual(["text"]);
});

it("notifies people who are away only of what they haven't switched off", async () => {
  const ofLin = await connect(lin);
  await ofLin.next("auth_ok");
  const follow = async (fan: Person) => {
    // Unfollows first, so that the second call is a new follow whatever the sample data hold.
    for (const status of [false, true])
      await client.post("/api/v1/user/followed", { be_user_id: lin.id, status }, tokens.get(fan));
  };
  const allowFollows = (followed: boolean) => {
    const body = { config_json: { followed } };
    return client.post("/api/v1/user/message/config/update", body, tokens.get(lin));
  };
  // Su follows while such notifications are off, Chen once they are on. `next` returns the first
  // notification, so one wrongly sent for Su would come up instead of Chen's and fail the check.
  await allowFollows(false);
  await follow(su);
  await allowFollows(true);
  await follow(chen);
  const wanted = { in_background: true, title: chen.name, body: "关注了你" };
  expect(await ofLin.next("notification")).toMatchObject(wanted);
});
