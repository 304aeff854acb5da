/*
 * Answers the calls around direct messages: the list of a person's conversations, the messages of
 * one, marking as read, and lifting a block. A handler first finds the caller, and where the
 * request names a conversation, `peerIn` checks it against the caller before anything is read or
 * changed. Both paged calls put the place to go on from into the reply, so the server remembers
 * nothing between pages.
 */
import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { type Chat, peerIn } from "../messages/DirectMessages";
import { directMessageRecord } from "../messages/directMessageRecord";
import { personRecord } from "../people/personRecord";
import { flawed } from "../Refusal";

const PAGE = 50;
const LONGEST_PAGE = 100;
const LONGEST_ID = 200;
/**
 * Above this maximum, neighbouring integers can no longer be told apart as numbers.
 */
const ANY_SEQ = { min: 0, max: Number.MAX_SAFE_INTEGER };

type OfConversation = FastifyRequest<{ Params: { id: string } }>;

/** New messages are sent and received over the live socket. */
export function directMessageRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, directMessages, relations, switchboard } = backend;

  app.post("/api/v1/dm/conversations/list", (request) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const size = sizeIn(body);
    const cursor = body.optionalText("cursor", LONGEST_ID);
    // Asks for one more than fits, to learn whether another page follows. With a limit of 2, three
    // found chats give a page of 2 and a cursor; two found chats give no cursor. An empty cursor
    // counts as none and starts from the top.
    const chats = directMessages.chatsOf(id, size + 1, cursor ? placeIn(cursor) : undefined);
    const page = chats.slice(0, size);
    const last = chats.length > size ? page.at(-1) : undefined;
    return ok({
      conversations: page.map((chat) => chatRecord(id, chat)),
      next_cursor: last ? `${last.latestAt}_${last.peerId}` : "",
      has_more: last !== undefined,
    });
  });

  app.post("/api/v1/dm/conversations/messages", (request) => {
    const { id } = backend.caller(request);
    const body = new Fields(request.body);
    const conversationId = body.text("conversation_id", LONGEST_ID);
    // Called for its refusal alone. It must stay ahead of `history`, which is not told who is
    // asking.
    peerIn(conversationId, id);
    const beforeSeq = body.optionalInteger("before_seq", ANY_SEQ);
    const messages = directMessages.history(conversationId, sizeIn(body), beforeSeq);
    // The oldest message of the page comes first, and seqs start at 1. A page of 76 to 125 gives
    // 76 as the next `before_seq`; one that starts at 1, or is empty, gives null.
    const firstSeq = messages[0]?.seq ?? 1;
    return ok({
      messages: messages.map(directMessageRecord),
      next_before_seq: firstSeq > 1 ? firstSeq : null,
      has_more: firstSeq > 1,
    });
  });

  app.post("/api/v1/dm/conversations/:id/read", (request: OfConversation) => {
    const { id } = backend.caller(request);
    const conversation_id = request.params.id;
    peerIn(conversation_id, id);
    const read_seq = new Fields(request.body).integer("read_seq", ANY_SEQ);
    // Without a change to the mark the call still succeeds, but no device is told.
    if (!directMessages.markRead(conversation_id, id, read_seq)) return ok();
    // Tells the reader's devices, as each shows how much is unread.
    const unread_count = directMessages.countUnread(conversation_id, id);
    const data = { conversation_id, read_seq, unread_count };
    switchboard.tell(id, { type: "conversation_read", data });
    return ok();
  });

  app.post("/api/v1/dm/conversations/:id/unblock", (request: OfConversation) => {
    const { id } = backend.caller(request);
    // `peerIn` yields the other person of the pair, so the caller can lift a block just on them.
    relations.unblock(id, peerIn(request.params.id, id));
    return ok();
  });

  function chatRecord(readerId: string, { conversationId, peerId }: Chat) {
    const peer = accounts.get(peerId);
    // Undefined for a conversation listed merely because of a block; the reply then has no
    // `latest_` fields.
    const latest = directMessages.latest(conversationId);
    return {
      conversation_id: conversationId,
      other_user_id: peerId,
      other_user: peer && personRecord(peer),
      is_stranger: directMessages.isStranger(readerId, peerId),
      is_blocked: relations.hasBlocked(readerId, peerId),
      unread_count: directMessages.countUnread(conversationId, readerId),
      ...(latest && {
        latest_message_id: latest.id,
        latest_message_at: new Date(latest.createdAt).toISOString(),
        latest_seq: latest.seq,
        latest_sender_id: latest.senderId,
        latest_message_type: latest.type,
        latest_message_preview: latest.content,
      }),
    };
  }
}

function sizeIn(body: Fields): number {
  return body.optionalInteger("limit", { min: 1, max: LONGEST_PAGE }) ?? PAGE;
}

/** Reads from the cursor which conversation was the last on the page before. */
function placeIn(cursor: string): Pick<Chat, "latestAt" | "peerId"> {
  // The digits end at the first underscore, so a peer id may contain more of them: "1700_a_b"
  // gives 1700 and "a_b". Without a match both parts are undefined, and the cursor is refused.
  const [, latestAt, peerId] = /^(\d+)_(.+)$/.exec(cursor) ?? [];
  if (!latestAt || !peerId) throw flawed("unknown cursor");
  return { latestAt: Number(latestAt), peerId };
}
