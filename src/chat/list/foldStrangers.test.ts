/*
 * Checks where the strangers' row lands, using short texts for conversations and for the expected
 * rows.
 */
import { expect, it } from "vitest";
import { DmConversation } from "../DmConversation";
import { foldStrangers } from "./foldStrangers";

/**
 * Makes a conversation from a short text: "b:5!" gives one with a stranger called b, whose last message came
 * at time 5.
 */
function conversation(text: string): DmConversation {
  // "b:5!" gives the id "b", the time "5" and the mark "!". A text of another form makes the line
  // throw.
  const [, id = "", time, mark] = /^(\w):(\d*)(!?)$/.exec(text)!;
  const made = new DmConversation({ id, name: id, avatar: "" });
  made.mode = mark ? "strangerLocked" : "friend";
  const message = {
    id,
    clientMessageId: "",
    senderId: id,
    receiverId: "me",
    type: "text" as const,
    content: "你好",
    createdAt: new Date(Number(time)),
    status: "sent" as const,
    seq: 1,
    errorMessage: "",
  };
  // "c:" has no time, and so gives a conversation without messages.
  if (time) made.receive([message]);
  return made;
}

// Among the cases are equal times, where the known person comes first, and strangers without any
// message, who go last.
it.each([
  ["a:9 b:5! c:3 d:2!", "a strangers c"],
  ["a:9 b:5!", "a strangers"],
  ["a:5 b:5! c:4", "a strangers c"],
  ["b:5! a:4", "strangers a"],
  ["a:9 b:! c:", "a c strangers"],
  ["b:5! c:4!", "strangers"],
  ["a:9 c:3", "a c"],
])("folds %s to %s", (given, expected) => {
  const rows = foldStrangers(given.split(" ").map(conversation));
  const names = rows.map((row) => (row === "strangers" ? row : row.peer.id));
  expect(names.join(" ")).toBe(expected);
});
