import { makeAutoObservable, observableRef } from "mobx";
import type { DmMessage } from "./DmMessage";

/** The other party. */
export interface DmUser {
  readonly id: string;
  readonly name: string;
  readonly avatar: string;
}

/** Strangers stand apart until both sides know each other. */
export type DmChatMode = "strangerLocked" | "strangerUnlocked" | "friend";

/** What the signed-in person and one other write to each other. There is one for each peer. */
export class DmConversation {
  peer: DmUser;
  /** The server's id, once it knows of the conversation. */
  serverId = "";
  /** Oldest first. Another list takes its place with every change. */
  messages: readonly DmMessage[] = [];
  mode: DmChatMode = "strangerLocked";
  unreadCount = 0;
  isBlocked = false;
  /** Whether the server may have messages from before the first of these. */
  hasOlder = false;

  constructor(peer: DmUser) {
    this.peer = peer;
    makeAutoObservable(this, { messages: observableRef, peer: observableRef });
  }

  get latestMessage(): DmMessage | undefined {
    return this.messages.at(-1);
  }
}
