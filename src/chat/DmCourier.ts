import { when } from "mobx";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { KeyedQueue } from "../kernel/KeyedQueue";
import { uploadFile } from "../upload/uploadFile";
import { appUser } from "../services/appUser";
import type { LiveSocket } from "../services/LiveSocket";
import type { DmArchive } from "./DmArchive";
import type { DmConversation } from "./DmConversation";
import type { DmMessage } from "./DmMessage";
import {
  DmRepositoryException,
  fileLost,
  interrupted,
  lineLost,
  noAnswer,
  notReady,
  uploadFailed,
} from "./DmRepositoryException";
import type { OutgoingMessage } from "./OutgoingMessage";

const ANSWER_MS = 3000;

/** How long `resume` waits for a connection. */
const START_MS = 30_000;

const DIRECT_MESSAGE = "15";

interface Options {
  readonly socket: LiveSocket;
  readonly archive: DmArchive;
  /** Aborts when the account signs out in this tab, or another account signs in. */
  readonly signal: AbortSignal;
  /** Loads a conversation's newest messages. */
  readonly reconcile: (conversation: DmConversation) => Promise<void>;
  readonly answerMs?: number;
}

/**
 * Messages to the same person go one after the other, so that a text stays behind the picture it is about. A
 * failed message is sent again only when its writer asks for it.
 */
export class DmCourier {
  readonly #options: Options;
  readonly #queue = new KeyedQueue();
  readonly #underWay = new Map<OutgoingMessage, DmConversation>();

  constructor(options: Options) {
    this.#options = options;
  }

  async deliver(
    conversation: DmConversation,
    outgoing: OutgoingMessage,
    { otherwise = lineLost, kept }: { otherwise?: typeof lineLost; kept?: Promise<void> } = {},
  ): Promise<void> {
    const { archive, answerMs = ANSWER_MS } = this.#options;
    const keep = () => archive.keepOutgoing(conversation.record, [outgoing]).catch(() => {});
    conversation.add(outgoing);
    const isKept = kept ?? keep();
    const { picture } = outgoing;
    try {
      await this.#queue.run(conversation.peer.id, async () => {
        await within(answerMs, isKept);
        // The server may already have the message.
        if (outgoing.state === "acknowledged") return;
        if (isFile(outgoing.message)) {
          if (!picture) throw fileLost();
          await this.#connect();
          await this.#upload(outgoing, await picture.prepare());
          void keep().then(() => bestEffort(archive.deletePicture(picture)));
        }
        await this.#send(conversation, outgoing);
      });
    } catch (error) {
      const failure = error instanceof DmRepositoryException ? error : otherwise();
      outgoing.fail(failure, conversation.latestSeq);
      // The server may have the message in spite of the error.
      if (outgoing.state === "acknowledged") return;
      void keep();
      throw failure;
    }
  }

  /** Takes over messages that a closed tab was sending. */
  resume(conversation: DmConversation, left: readonly OutgoingMessage[]): void {
    const firstPicture = left.findIndex(({ message }) => message.type === "image");
    const end = firstPicture < 0 ? left.length : firstPicture;
    // Marks texts before the first picture as failed, unless the server shows that they have arrived.
    for (const text of left.slice(0, end)) void this.#settle(conversation, text);
    if (end === left.length) return;
    const { socket, signal } = this.#options;
    void this.#queue.run(conversation.peer.id, async () => {
      await when(() => socket.isConnected, { timeout: START_MS, signal }).catch(() => {});
      await this.#reconcile(conversation);
    });
    for (const outgoing of left.slice(end)) bestEffort(this.deliver(conversation, outgoing));
  }

  async #settle(conversation: DmConversation, outgoing: OutgoingMessage): Promise<void> {
    await this.#reconcile(conversation);
    outgoing.fail(interrupted(), conversation.latestSeq);
    if (outgoing.state === "failed")
      bestEffort(this.#options.archive.keepOutgoing(conversation.record, [outgoing]));
  }

  async #reconcile(conversation: DmConversation): Promise<void> {
    const { reconcile, answerMs = ANSWER_MS } = this.#options;
    await within(answerMs, reconcile(conversation)).catch(() => {});
  }

  refuse(clientMessageId: string, failure: DmRepositoryException): void {
    const [outgoing, conversation] = this.#sentWith(clientMessageId);
    outgoing?.fail(failure, conversation!.latestSeq);
  }

  accept(clientMessageId: string): void {
    const { archive } = this.#options;
    const [outgoing, conversation] = this.#sentWith(clientMessageId);
    if (!outgoing?.dispatch("acknowledged")) return;
    bestEffort(archive.keep(conversation!.record, [], [outgoing]));
    void this.#reconcile(conversation!);
  }

  /** An empty `clientMessageId` means the earliest message in `#underWay`. */
  #sentWith(clientMessageId: string): readonly [OutgoingMessage?, DmConversation?] {
    const underWay = [...this.#underWay];
    const isMeant = ([{ message }]: (typeof underWay)[number]) =>
      !clientMessageId || message.clientMessageId === clientMessageId;
    return underWay.find(isMeant) ?? [];
  }

  async #send(conversation: DmConversation, outgoing: OutgoingMessage): Promise<void> {
    const { socket, signal, answerMs = ANSWER_MS } = this.#options;
    await this.#connect();
    if (!outgoing.dispatch("left")) return;
    socket.send(frameOf(outgoing.message));
    this.#underWay.set(outgoing, conversation);
    const isAnswered = () => outgoing.state !== "sent";
    try {
      await when(isAnswered, { timeout: answerMs, signal }).catch(() => {});
      if (signal.aborted) throw lineLost();
      // Without an answer, the history shows whether the message has arrived.
      if (!isAnswered()) await this.#reconcile(conversation);
    } finally {
      this.#underWay.delete(outgoing);
    }
    if (outgoing.state === "failed") throw outgoing.failure!;
    if (!isAnswered()) throw noAnswer();
  }

  async #connect(): Promise<void> {
    const { socket, signal, answerMs = ANSWER_MS } = this.#options;
    const connecting = async () => {
      // Waits until the socket has an account.
      await when(() => socket.status !== "idle", { signal });
      // Renews an expired token first, since the server would refuse it.
      await session.getLiveAccessToken();
      await socket.wake();
    };
    if (!socket.isConnected) await within(answerMs, connecting());
    if (signal.aborted || !socket.isConnected) throw appUser.id ? lineLost() : notReady();
  }

  async #upload(outgoing: OutgoingMessage, picture: File): Promise<void> {
    try {
      const { signal } = this.#options;
      outgoing.moveTo(await uploadFile(picture, { signal, isUrgent: true }));
    } catch {
      throw uploadFailed();
    }
  }
}

const isFile = ({ type, content }: DmMessage) => type === "image" && !content.startsWith("http");

function frameOf({ clientMessageId, receiverId, type, content }: DmMessage): object {
  return {
    type: "text",
    content: {
      message_content: {
        message_type: DIRECT_MESSAGE,
        client_message_id: clientMessageId,
        // Not the message's own `senderId`, which is the login service's id.
        sender_id: appUser.id,
        receiver_id: receiverId,
        dm_message_type: type,
        dm_message_content: content,
      },
    },
  };
}

const within = (milliseconds: number, work: Promise<void>) =>
  Promise.race([work, new Promise<void>((resolve) => setTimeout(resolve, milliseconds))]);
