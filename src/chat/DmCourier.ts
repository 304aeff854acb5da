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

/** What a former visit has left waits so long for the first connection. */
const START_MS = 30_000;

/** The number that stands for a direct message, beside those of notices. */
const DIRECT_MESSAGE = "15";

interface Options {
  readonly socket: LiveSocket;
  readonly archive: DmArchive;
  /** Aborts when the account is no longer the one signed in. */
  readonly signal: AbortSignal;
  /** Asks the server what it has of a conversation. */
  readonly reconcile: (conversation: DmConversation) => Promise<void>;
  readonly answerMs?: number;
}

/**
 * Takes own messages to the server, those to one person one after the other, so that a text stays behind the
 * picture it is about. Nothing is tried twice by itself.
 */
export class DmCourier {
  readonly #options: Options;
  readonly #queue = new KeyedQueue();
  /** On their way to the server, the earliest first. */
  readonly #underWay = new Map<OutgoingMessage, DmConversation>();

  constructor(options: Options) {
    this.#options = options;
  }

  /**
   * Rejects when the message has to be sent again by hand; with `otherwise` where no reason is known. `kept`
   * is for one that is being kept already.
   */
  async deliver(
    conversation: DmConversation,
    outgoing: OutgoingMessage,
    { otherwise = lineLost, kept }: { otherwise?: typeof lineLost; kept?: Promise<void> } = {},
  ): Promise<void> {
    const { archive, answerMs = ANSWER_MS } = this.#options;
    const keep = () => archive.keepOutgoing(conversation.record, [outgoing]).catch(() => {});
    conversation.add(outgoing);
    // Before anything leaves: whatever ends the app, the next start knows of the message.
    const isKept = kept ?? keep();
    const { picture } = outgoing;
    try {
      await this.#queue.run(conversation.peer.id, async () => {
        await within(answerMs, isKept);
        // It had arrived before the app ended.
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
      // Another device, or the history, may have shown meanwhile that it arrived.
      if (outgoing.state === "acknowledged") return;
      void keep();
      throw failure;
    }
  }

  /**
   * For messages that were under way when the app ended, in their order: they may have arrived all the same.
   * Pictures go on by themselves, since sending them takes longer than people stay, and so does what was
   * written after them.
   */
  resume(conversation: DmConversation, left: readonly OutgoingMessage[]): void {
    const firstPicture = left.findIndex(({ message }) => message.type === "image");
    const end = firstPicture < 0 ? left.length : firstPicture;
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

  /** The server has refused a message. If it doesn't say which, it means the one that was sent first. */
  refuse(clientMessageId: string, failure: DmRepositoryException): void {
    const [outgoing, conversation] = this.#sentWith(clientMessageId);
    outgoing?.fail(failure, conversation!.latestSeq);
  }

  /** The server has taken a message, or the first one, as with `refuse`. Its place comes with the history. */
  accept(clientMessageId: string): void {
    const { archive } = this.#options;
    const [outgoing, conversation] = this.#sentWith(clientMessageId);
    if (!outgoing?.dispatch("acknowledged")) return;
    bestEffort(archive.keep(conversation!.record, [], [outgoing]));
    void this.#reconcile(conversation!);
  }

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
      // The answer may be lost, and the message not.
      if (!isAnswered()) await this.#reconcile(conversation);
    } finally {
      this.#underWay.delete(outgoing);
    }
    if (outgoing.state === "failed") throw outgoing.failure!;
    if (!isAnswered()) throw noAnswer();
  }

  async #connect(): Promise<void> {
    const { socket, signal, answerMs = ANSWER_MS } = this.#options;
    // The app's services start a moment after its pages, and the socket with them.
    const connecting = async () => {
      await when(() => socket.status !== "idle", { signal });
      // A renewed token binds the socket anew; one that has run out would be refused.
      await session.getLiveAccessToken();
      await socket.wake();
    };
    if (!socket.isConnected) await within(answerMs, connecting());
    if (signal.aborted || !socket.isConnected) throw appUser.id ? lineLost() : notReady();
  }

  async #upload(outgoing: OutgoingMessage, picture: File): Promise<void> {
    try {
      const { fileUrl } = await uploadFile(picture, {
        signal: this.#options.signal,
        isUrgent: true,
      });
      outgoing.moveTo(fileUrl);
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
        // The message may have been written before this id was known.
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
