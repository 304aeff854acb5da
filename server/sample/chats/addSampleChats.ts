/*
 * Turns chats written as plain text into direct messages. Each paragraph becomes a burst of
 * messages at a time in the past, each line is matched to one of two speakers, and finally both
 * are marked as having read up to the unread ones.
 */
import { randomUUID } from "node:crypto";
import type { Backend } from "../../Backend";
import { Dice } from "../../media/Dice";
import { residentNamed } from "../people";
import { cardCoverUrl } from "../resources";
import { LAST_BUS } from "./lastBus";
import type { SampleChat } from "./SampleChat";
import { SHORT_CHATS } from "./shortChats";

const DAY_MS = 24 * 60 * 60_000;
const SECOND_MS = 1000;

export function addSampleChats(backend: Backend): void {
  for (const chat of [LAST_BUS, ...SHORT_CHATS]) add(backend, chat);
}

function add({ clock, directMessages }: Backend, { between, talk, unread = 0 }: SampleChat): void {
  const now = clock();
  const dice = new Dice(talk);
  const people = between.map(residentNamed);
  const kept = talk
    .trim()
    .split("\n\n")
    .flatMap((paragraph) => {
      const [daysAgo, ...lines] = paragraph.split("\n");
      let time = now - Number(daysAgo) * DAY_MS;
      // Walks back from the paragraph's time, so the first roll belongs to the last line. Rolls of
      // 10, 20 and 30 seconds give -10, -30 and -60, reversed to -60, -30 and -10 to match the
      // lines.
      const times = lines.map(() => (time -= dice.between(8, 90) * SECOND_MS)).toReversed();
      return lines.map((line, index) => {
        const { by, ...content } = readLine(line);
        // Speakers are told apart by the first character of their names, so the two must differ in
        // it.
        const sender = people.find(({ name }) => name.startsWith(by));
        const receiver = people.find((person) => person !== sender);
        if (!sender || !receiver) throw new Error(`Nobody says this: ${line}`);
        const draft = { clientMessageId: randomUUID(), receiverId: receiver.id, ...content };
        return directMessages.add(sender.id, draft, Math.round(times[index]!)).message;
      });
    });

  // With unread 0 this is the last message, with 2 the third from the end. If every message is
  // unread there is none, and nobody is marked.
  const lastRead = kept.at(-1 - unread);
  for (const { id } of lastRead ? people : [])
    directMessages.markRead(lastRead!.conversationId, id, lastRead!.seq);
}

function readLine(line: string) {
  const [, by = "", picture, words = ""] = /^(.)：(?:\[(.+)\]|(.+))$/.exec(line) ?? [];
  return picture
    ? { by, type: "image" as const, content: `${cardCoverUrl(picture)}#450x600` }
    : { by, type: "text" as const, content: words };
}
