/*
 * Opens a WebSocket for each client at /ws/:userId and passes direct messages on between people.
 * Each connection is handed to a LiveSocket together with `relay`, which takes a message frame and
 * its sender. It has the message checked and stored, acknowledges it on the line it came from, and
 * then tells the receiver and the sender's other lines. A refusal on the way becomes a failed
 * acknowledgement.
 */
import type { FastifyInstance, FastifyRequest } from "fastify";
import type { Account } from "../people/Accounts";
import type { Backend } from "../Backend";
import type { DirectMessage } from "../messages/DirectMessages";
import { directMessageRecord } from "../messages/directMessageRecord";
import type { Fields } from "../Fields";
import { FRAME, LiveSocket } from "../messages/LiveSocket";
import { RateLimit } from "../people/RateLimit";
import { flawed, Refusal, refusalFrom } from "../Refusal";
import { mediaAddresses } from "../mediaAddresses";
import { isStored } from "./storage";
import type { Line } from "../messages/Switchboard";

const MESSAGES = 30;
const MESSAGES_MS = 10_000;
export const LONGEST_MESSAGE = 2000;

/** The `message_type` of a direct message. Notices have lower numbers. */
const DIRECT_MESSAGE = 15;

export function liveRoutes(app: FastifyInstance, backend: Backend): void {
  const { clock, directMessages, switchboard } = backend;
  // One limit for all connections, taken by account: somebody with two devices shares 30 messages
  // in 10 seconds between them.
  const limit = new RateLimit(MESSAGES, MESSAGES_MS, "发送过于频繁，请稍后再试", clock);

  app.get(
    "/ws/:userId",
    { websocket: true },
    (socket, request: FastifyRequest<{ Params: { userId: string } }>) =>
      void new LiveSocket(socket, request.params.userId, backend, relay, mediaAddresses(request)),
  );

  function relay(sender: Account, frame: Fields, line: Line): void {
    const body = frame.inner("content").inner("message_content");
    // Read outside the try block, because an acknowledgement without this id couldn't tell the
    // client which message it means.
    const client_message_id = body.text("client_message_id", 64);
    const ack = { type: "send_message_ack", client_message_id };
    try {
      const { message, isDuplicate } = keep(sender, client_message_id, body);
      const data = dataFor(sender.id, message);
      line.send({ ...ack, success: true, is_duplicate: isDuplicate, data });
      // A resend is acknowledged again, in case the first answer was lost, but nobody is told
      // twice.
      if (isDuplicate) return;
      const { receiverId } = message;
      // Built anew for the receiver, as `is_stranger` depends on who reads.
      switchboard.tell(receiverId, { type: "new_message", data: dataFor(receiverId, message) });
      // The sender's other devices show the message too.
      switchboard.tell(sender.id, { type: "new_message", data }, line);
    } catch (failure) {
      // A refusal without a code falls back to its status, so an empty message gives the code
      // "400".
      const { message, code, status } = refusalFrom(failure, FRAME);
      line.send({ ...ack, success: false, code: code ?? String(status), error_msg: message });
    }
  }

  function keep(sender: Account, clientMessageId: string, body: Fields) {
    // Comes first, so refused and repeated messages use up the allowance too.
    limit.take(sender.id);
    if (body.integer("message_type", { min: 0, max: 100 }) !== DIRECT_MESSAGE)
      throw flawed("unknown message type");
    // A missing or empty `sender_id` counts as the sender's own. Only a different id is refused,
    // and what gets stored is the id of the logged-in account.
    if ((body.optionalText("sender_id", 64) || sender.id) !== sender.id)
      throw new Refusal(403, "不能以他人身份发送消息", "forged_sender");
    const receiverId = body.text("receiver_id", 64);
    return directMessages.add(sender.id, { clientMessageId, receiverId, ...contentOf(body) });
  }

  function dataFor(readerId: string, message: DirectMessage) {
    const { conversationId, seq, senderId, receiverId } = message;
    // The peer is whoever of the two isn't reading: for a message from Lin to Chen, that is Chen
    // in Lin's data and Lin in Chen's.
    const peerId = readerId === senderId ? receiverId : senderId;
    return {
      conversation_id: conversationId,
      seq,
      message: directMessageRecord(message),
      conversation: {
        conversation_id: conversationId,
        is_stranger: directMessages.isStranger(readerId, peerId),
      },
    };
  }
}

function contentOf(body: Fields): Pick<DirectMessage, "type" | "content"> {
  const type = body.text("dm_message_type", 10);
  // Trimmed before the check for emptiness, so a message of mere spaces is refused.
  const content = body.text("dm_message_content", LONGEST_MESSAGE).trim();
  if (type !== "text" && type !== "image") throw flawed("unknown message type");
  if (!content) throw new Refusal(400, "消息不能为空");
  // Another server would learn the IP address of everybody who sees its picture.
  if (type === "image" && !isStored(content)) throw new Refusal(400, "图片地址无效");
  return { type, content };
}
