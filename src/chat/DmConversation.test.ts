/*
 * Checks how a conversation merges messages from the server with own ones that are still being
 * sent, where it finds gaps, and what it previews. Server messages are ordered by `seq`; an own
 * message has none until it arrives, and is matched by its `clientMessageId`.
 */
import { beforeEach, expect, it } from "vitest";
import { DmConversation } from "./DmConversation";
import { type DmMessage, fromServer, previewOf } from "./DmMessage";
import { lineLost } from "./DmRepositoryException";
import { OutgoingMessage } from "./OutgoingMessage";

const at = (seq: number): DmMessage =>
  fromServer({
    id: `m${seq}`,
    clientMessageId: `c${seq}`,
    senderId: "chen",
    receiverId: "lin",
    type: "text",
    content: String(seq),
    createdAt: new Date(seq),
    seq,
  });

/**
 * An empty `id` and a `seq` of 0 mark a message that the server doesn't know yet. Reads
 * `chat.newestSeq` when called, so the order of calls in a test matters.
 */
const own = (content: string): OutgoingMessage => {
  const draft = { ...at(0), id: "", senderId: "lin", clientMessageId: content, content };
  return new OutgoingMessage({ ...draft, status: "sending" }, chat.newestSeq);
};

const shown = () => chat.messages.map(({ content }) => content).join(" ");

let chat: DmConversation;
beforeEach(() => (chat = new DmConversation({ id: "chen", name: "陈屿", avatar: "" })));

it("keeps the messages on show in place when an own one is sent, fails or arrives", () => {
  chat.receive([1, 2].map(at));
  const [a, b] = [own("a"), own("b")];
  for (const outgoing of [a, b]) chat.add(outgoing);
  chat.receive([at(3)]);
  expect(shown()).toBe("1 2 3 a b");
  a.fail(lineLost(), chat.newestSeq);
  expect(shown()).toBe("1 2 3 a b");
  // The server's copy of b takes the place of the sent one instead of being added. Its `seq` of 4
  // doesn't move it ahead of a, which has failed.
  chat.receive([{ ...b.message, seq: 4 }]);
  chat.receive([at(5)]);
  expect(shown()).toBe("1 2 3 a b 5");

  a.retry();
  // A retry counts as sending anew, so a moves behind 5.
  expect(shown()).toBe("1 2 3 b 5 a");
  chat.receive([{ ...a.message, seq: 6 }]);
  // A failure reported after the message has arrived changes nothing: it stays acknowledged.
  a.fail(lineLost(), chat.newestSeq);
  expect([shown(), a.state]).toEqual(["1 2 3 b 5 a", "acknowledged"]);
});

it("knows where messages are missing, and gives the same list when nothing is new", () => {
  chat.receive([4, 5, 9].map(at));
  // With 4, 5 and 9 the messages 6 to 8 are missing, so the gap ends at 9. Older ones exist
  // because the first is 4, not 1.
  expect([chat.seqAfterGap, chat.hasOlder]).toEqual([9, true]);
  chat.receive([5, 6, 7, 8].map(at));
  expect([shown(), chat.seqAfterGap]).toEqual(["4 5 6 7 8 9", undefined]);
  const before = chat.messages;
  chat.receive([7, 8, 9].map(at));
  // `toBe` compares identity: messages that are already known must not produce a new list.
  expect(chat.messages).toBe(before);
  chat.receive([1, 2, 3].map(at));
  expect([shown(), chat.hasOlder]).toEqual(["1 2 3 4 5 6 7 8 9", false]);
});

it("previews a failed message until the server has a newer one, even if only the list has loaded", () => {
  const list = (latest: DmMessage) => chat.update({ ...chat.record, latest });
  list(at(7));
  const unsent = own("unsent");
  chat.add(unsent);
  // No messages were received here, only the list's latest one, so the failure is placed after
  // `latestSeq`, which is 7. The server's 8 is newer and takes over the preview.
  unsent.fail(lineLost(), chat.latestSeq);
  expect(previewOf(chat.latestMessage)).toBe("[发送失败] unsent");
  list(at(8));
  expect(previewOf(chat.latestMessage)).toBe("8");
});
