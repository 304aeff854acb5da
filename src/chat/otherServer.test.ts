/*
 * Checks the chat against a server that numbers no messages and that words its pages in varying
 * ways. The first test lets two simulated devices write to each other over the test server. The
 * others replace `fetch` or hand a record straight to the reader, so that each odd answer can be
 * given exactly. The last one puts both together: a device loses its line, misses messages and has
 * to end up with the whole history in order.
 */
import { afterEach, expect, it, vi } from "vitest";
import { getMessages, readDirectMessage } from "../api/directMessages";
import { useTestServer } from "../api/testServer";
import { RecordReader } from "../kernel/RecordReader";
import type { DmConversation } from "./DmConversation";
import { openDevice } from "./testDevice";

const server = useTestServer({ samples: "people", hasOwnCalls: false });
afterEach(() => vi.restoreAllMocks());

async function openChat(device: Awaited<ReturnType<typeof openDevice>>, peer: { id: string }) {
  const repository = new device.DmRepository(device.accountId);
  const conversation = repository.conversationWith({ id: peer.id });
  await repository.loadMessages(conversation);
  return { repository, conversation };
}

const shown = ({ messages }: DmConversation) =>
  messages.map(({ content, status }) => `${content} ${status}`);

it("shows each message once and in order, though the server sends no numbers", async () => {
  const [lin, chen] = [await openDevice(0), await openDevice(1)];
  const [ofLin, ofChen] = [await openChat(lin, chen), await openChat(chen, lin)];
  const say = ({ repository, conversation }: typeof ofLin, text: string) =>
    repository.sendText(conversation, text);
  // The same text is sent twice on purpose: without numbers, two equal messages must still not be
  // taken for one.
  await say(ofLin, "好的");
  await say(ofLin, "好的");
  await say(ofChen, "在吗");
  // Waits until the other person's message has arrived, so that "在" is surely the last of the
  // four.
  await expect.poll(() => ofLin.conversation.messages.length).toBe(3);
  await say(ofLin, "在");

  const all = ["好的 sent", "好的 sent", "在吗 sent", "在 sent"];
  for (const { conversation } of [ofLin, ofChen])
    await expect.poll(() => shown(conversation)).toEqual(all);
  // Three of the four messages come from the other person; the own "在吗" doesn't count as unread.
  expect(ofChen.conversation.unreadCount).toBe(3);
  ofChen.repository.markRead(ofChen.conversation);
  expect(ofChen.conversation.unreadCount).toBe(0);

  lin.crash();
  server.pass(10_000);
  // A fresh copy of the modules signs in as the same person. What it shows must come from storage
  // and the server, with no message doubled and no second conversation.
  const again = await openChat(await openDevice(0), chen);
  expect(shown(again.conversation)).toEqual(all);
  expect(again.repository.conversations).toHaveLength(1);
});

const picture = { message_id: "m", sender_id: "chen", type: "text", content: "[图片]" };
/**
 * The same message as `picture`, but with its real type and content in the `dm_` fields. These win
 * over the plain ones unless they are blank.
 */
const relayed = { ...picture, dm_message_type: "image", dm_message_content: "/a.png" };

// Page 9 is asked for each time, and 0 means that nothing older is left. A mark of 9 would lead to
// the same page again, so it ends the history. Without `has_more`, a page of 50 rows goes on even
// if one row is blank, and marks sent as text, like "5", are read as numbers.
it.each([
  ["says so", { messages: [picture], next_before_seq: 5, has_more: false }, 0],
  [
    "says so beside the page",
    { messages: [picture], next_before_seq: 5, meta: { hasNext: false } },
    0,
  ],
  ["repeats its mark", { messages: [picture], next_before_seq: 9, has_more: true }, 0],
  ["has nothing more", { messages: [], next_before_seq: 5, has_more: true }, 0],
  [
    "sends a full page, one message of it blank",
    {
      messages: Array.from({ length: 50 }, (_, index) => (index ? picture : {})),
      next_before_seq: 5,
    },
    5,
  ],
  ["goes on", { messages: [relayed], next_before_seq: "5", has_more: "true" }, 5],
])("knows whether a history goes on if the server %s", async (_, data, nextBeforeSeq) => {
  vi.spyOn(globalThis, "fetch").mockResolvedValueOnce(Response.json({ data }));
  const page = await getMessages("c", 9, new AbortController().signal);
  expect(page.nextBeforeSeq).toBe(nextBeforeSeq);
});

it.each([
  ["a relayed picture as a picture", relayed, { type: "image", content: "/a.png" }],
  ["a text beside a blank one", { ...picture, dm_message_content: " " }, { content: "[图片]" }],
])("shows %s", (_, message, shownAs) => {
  expect(readDirectMessage(new RecordReader(message))).toMatchObject(shownAs);
});

it.each([
  ["less than a page", 9],
  ["more than a page", 70],
])("shows %s of messages without numbers that came while the line was away", async (_, missed) => {
  const lin = await openDevice(0);
  const all = Array.from({ length: 60 + missed }, (__, index) => {
    const created_at = Date.UTC(2026, 0) + index * 1000;
    return { message_id: `m${index}`, sender_id: "chen", content: "在吗", created_at };
  });
  let count = 60;
  // Kept before `fetch` is replaced, so that calls other than the one for messages still reach the
  // test server.
  const send = fetch;
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url, options) => {
    if (!String(url).endsWith("/conversations/messages")) return send(url, options);
    const { before_seq = count } = JSON.parse(String(options?.body));
    // Without `before_seq` the newest 50 are sent. At first these are 10 to 59. After 70 missed
    // messages they are 80 to 129, which leaves a gap from 60 to 79 that the chat must fill; after
    // 9 they are 19 to 68 and overlap what is known.
    const start = Math.max(0, before_seq - 50);
    const data = { messages: all.slice(start, before_seq), next_before_seq: start };
    return Response.json({ data });
  });

  const repository = new lin.DmRepository(lin.accountId);
  const conversation = repository.conversationWith({ id: "chen" });
  conversation.serverId = "c";
  await repository.loadMessages(conversation);
  lin.disconnect();
  count = all.length;
  await lin.connect();
  await expect.poll(() => conversation.messages.at(-1)?.id).toBe(all.at(-1)!.message_id);
  while (conversation.hasOlder) await repository.loadOlderMessages(conversation);
  expect(conversation.messages.map(({ id }) => id)).toEqual(all.map((each) => each.message_id));
});
