import { Refusal } from "../Refusal";
import type { Relations } from "../people/Relations";
import type { Collection, Store } from "../store";

export interface DirectMessage {
  /** Made of the sender's id and their own mark, so that a message sent twice is the same message. */
  readonly id: string;
  readonly conversationId: string;
  /** Its place in the conversation, from 1. */
  readonly seq: number;
  readonly clientMessageId: string;
  readonly senderId: string;
  readonly receiverId: string;
  readonly type: "text" | "image";
  /** The text, or where the picture is. */
  readonly content: string;
  readonly createdAt: number;
}

type Draft = Pick<DirectMessage, "clientMessageId" | "receiverId" | "type" | "content">;

interface Conversation {
  readonly id: string;
  readonly lastSeq: number;
}

/** What two people write to each other. */
export class DirectMessages {
  private readonly messages: Collection<DirectMessage>;
  private readonly conversations: Collection<Conversation>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly relations: Relations,
  ) {
    this.messages = store.collection("direct_messages");
    this.conversations = store.collection("conversations");
  }

  /** Keeps a message, once however often its sender tries. */
  add(senderId: string, draft: Draft): { message: DirectMessage; isDuplicate: boolean } {
    const id = `${senderId}:${draft.clientMessageId}`;
    const former = this.messages.get(id);
    if (former) return { message: former, isDuplicate: true };
    if (senderId === draft.receiverId) throw new Refusal(400, "不能给自己发私信");
    if (this.relations.hiddenFrom(senderId).has(draft.receiverId))
      throw new Refusal(403, "暂时无法给对方发私信", "blocked");

    return this.store.transaction(() => {
      const conversationId = [senderId, draft.receiverId].toSorted().join("_");
      const seq = (this.conversations.get(conversationId)?.lastSeq ?? 0) + 1;
      const message = { ...draft, id, conversationId, seq, senderId, createdAt: this.clock() };
      this.messages.put(message);
      this.conversations.put({ id: conversationId, lastSeq: seq });
      return { message, isDuplicate: false };
    });
  }

  /** People who don't follow each other write as strangers. */
  areStrangers(oneId: string, otherId: string): boolean {
    const { relations } = this;
    return !relations.isFollowing(oneId, otherId) || !relations.isFollowing(otherId, oneId);
  }
}
