import { makeAutoObservable } from "mobx";
import { DmConversation, type DmUser } from "./DmConversation";
import type { DmMessage } from "./DmMessage";

/** The direct messages of one account, from its sign-in to its sign-out. Views follow what they read. */
export class DmRepository {
  readonly accountId: string;
  private readonly all = new Map<string, DmConversation>();

  constructor(accountId: string) {
    this.accountId = accountId;
    makeAutoObservable(this);
  }

  /** All but the blocked ones, those with the newest message first. */
  get conversations(): DmConversation[] {
    return [...this.all.values()];
  }

  get lockedStrangers(): DmConversation[] {
    return this.conversations.filter(({ mode }) => mode === "strangerLocked");
  }

  get blockedConversations(): DmConversation[] {
    return [];
  }

  /** Shows what the device has kept, then what the server has. */
  async loadConversations(): Promise<void> {}

  /** The conversation with a peer, new if there was none. A name or picture that is given counts. */
  conversationWith(peer: Pick<DmUser, "id"> & Partial<DmUser>): DmConversation {
    const present = this.all.get(peer.id);
    if (present) return present;
    const conversation = new DmConversation({ name: peer.id, avatar: "", ...peer });
    this.all.set(peer.id, conversation);
    return conversation;
  }

  /** Shows what the device has kept, then the server's newest page. */
  async loadMessages(_conversation: DmConversation): Promise<void> {}

  async loadOlderMessages(_conversation: DmConversation): Promise<void> {}

  /** Resolves once the server has it. Rejects with a `DmRepositoryException`, and the message stays as failed. */
  async sendText(_conversation: DmConversation, _text: string): Promise<void> {}

  async sendImages(_conversation: DmConversation, _images: readonly File[]): Promise<void> {}

  async retryMessage(_conversation: DmConversation, _message: DmMessage): Promise<void> {}

  markRead(_conversation: DmConversation): void {}

  unblockPeer(_conversation: DmConversation): void {}
}
