/*
 * Fills conversations with messages, first those kept in the archive and then pages from the
 * server. Page loads for one person run in a queue under the peer's id, so each starts from the
 * gaps and cursors that the last one left. Server pages pass through `take`, which hands them to
 * the conversation and stores them only if they bring something new.
 */
import { getMessages } from "../api/directMessages";
import { bestEffort } from "../kernel/bestEffort";
import { KeyedQueue } from "../kernel/KeyedQueue";
import type { DmArchive } from "./DmArchive";
import type { DmConversation } from "./DmConversation";
import { type DmMessage, fromServer } from "./DmMessage";

const PAGES_PER_GAP = 6;

export class DmHistories {
  readonly #archive: DmArchive;
  readonly #signal: AbortSignal;
  readonly #opened = new Map<DmConversation, Promise<void>>();
  readonly #queue = new KeyedQueue();

  constructor(archive: DmArchive, signal: AbortSignal) {
    this.#archive = archive;
    this.#signal = signal;
  }

  open(conversation: DmConversation): Promise<void> {
    const opening =
      this.#opened.get(conversation) ??
      this.#archive.messages(conversation.peer.id).then((kept) => void conversation.receive(kept));
    this.#opened.set(conversation, opening);
    return opening;
  }

  isOpen(conversation: DmConversation): boolean {
    return this.#opened.has(conversation);
  }

  async catchUpAll(): Promise<void> {
    const behind = [...this.#opened.keys()].filter(({ isBehind }) => isBehind);
    await Promise.all(behind.map((conversation) => this.catchUp(conversation)));
  }

  /** Goes easy on the server, since all conversations may be among these. */
  async catchUpInTurn(conversations: readonly DmConversation[]): Promise<void> {
    for (const conversation of conversations) await this.catchUp(conversation);
  }

  /**
   * The newest page may leave a gap. With messages 1 to 10 loaded and 41 to 60 arriving,
   * `seqAfterGap` is 41, so the next page is requested from below 41, and so on downwards.
   */
  catchUp(conversation: DmConversation): Promise<void> {
    return this.#queue.run(conversation.peer.id, async () => {
      if (!conversation.serverId) return;
      let before: number | undefined;
      for (let page = 1; page <= PAGES_PER_GAP; page++) {
        await this.#takePage(conversation, before);
        const next = conversation.seqAfterGap;
        if (!next || next === before) return;
        before = next;
      }
      // The gap is still open after the last page, so what lies before it is unloaded. `loadOlder`
      // can fetch it again.
      conversation.forgetBefore(before!);
    });
  }

  async loadOlder(conversation: DmConversation): Promise<void> {
    // Read before queueing: of two calls made together, the second finds `olderBefore` moved and
    // loads nothing.
    const { olderBefore, hasOlder } = conversation;
    await this.#queue.run(conversation.peer.id, async () => {
      if (!hasOlder || conversation.olderBefore !== olderBefore) return;
      await this.#takePage(conversation, olderBefore);
    });
  }

  take(conversation: DmConversation, messages: readonly DmMessage[]): void {
    const { news, arrived } = conversation.receive(messages);
    if (news.length + arrived.length > 0)
      bestEffort(this.#archive.keep(conversation.record, news, arrived));
  }

  async #takePage(conversation: DmConversation, before: number | undefined): Promise<void> {
    const { serverId } = conversation;
    const { messages, nextBeforeSeq } = await getMessages(serverId, before, this.#signal);
    // Has to come before `take`, which would put the page's first message among the loaded ones
    // and so hide the gap.
    if (before === undefined && nextBeforeSeq > 0) conversation.forgetBeforeGap(messages[0]!);
    const { olderBefore } = conversation;
    this.take(conversation, messages.map(fromServer));
    if (nextBeforeSeq === 0) conversation.markWhole();
    else if (before !== undefined || olderBefore === 0) conversation.noteOlderPage(nextBeforeSeq);
  }
}
