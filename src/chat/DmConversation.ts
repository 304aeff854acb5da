import { makeAutoObservable, observableRef } from "mobx";
import { compareDmMessages, type DirectConversation } from "../api/directMessages";
import { type DmMessage, fromServer } from "./DmMessage";
import { mergeInOrder } from "./mergeInOrder";
import type { OutgoingMessage } from "./OutgoingMessage";

/**
 * An own message may come back from the server without its `clientMessageId`. It is then known by its
 * content, if the times differ by no more than this.
 */
const SAME_MS = 300_000;

/** The other party. */
export interface DmUser {
  readonly id: string;
  readonly name: string;
  readonly avatar: string;
}

/** Strangers stand apart until both sides know each other. */
export type DmChatMode = "strangerLocked" | "strangerUnlocked" | "friend";

export const modeOf = (isStranger: boolean): DmChatMode =>
  isStranger ? "strangerLocked" : "friend";

/** What the signed-in person and one other write to each other. There is one for each peer. */
export class DmConversation {
  peer: DmUser;
  /** The server's id, once it knows of the conversation. */
  serverId = "";
  mode: DmChatMode = "strangerLocked";
  unreadCount = 0;
  isBlocked = false;

  /** All up to this place were read. */
  private readSeq = 0;
  /** Those that the server has, as far as they are here, by their places. */
  private arrived: readonly DmMessage[] = [];
  private outgoing: readonly OutgoingMessage[] = [];
  /** The newest that the server's list named. Its text may be cut short. */
  private preview: DmMessage | undefined = undefined;
  /** Whether the server has none from before the first of these, whatever its place. */
  private isWhole = false;
  /** Where older messages are found, if these have no places. */
  private pageStart = 0;

  constructor(peer: DmUser) {
    this.peer = peer;
    makeAutoObservable<this, "arrived" | "outgoing" | "preview">(this, {
      peer: observableRef,
      arrived: observableRef,
      outgoing: observableRef,
      preview: observableRef,
    });
  }

  /** Oldest first. Another list takes its place with every change. */
  get messages(): readonly DmMessage[] {
    const { arrived } = this;
    const outgoing = this.outgoing.filter(({ message }) => message.content);
    if (outgoing.length === 0) return arrived;
    const messages = [...arrived];
    const failed = outgoing.filter(({ state }) => state === "failed");
    for (const unsent of failed.toReversed()) {
      // The messages around it may not be loaded yet.
      if (this.hasOlder && unsent.afterSeq < this.oldestSeq - 1) continue;
      const before = messages.findLastIndex((message) => isBefore(message, unsent));
      messages.splice(before + 1, 0, unsent.message);
    }
    const onTheirWay = outgoing.filter(({ state }) => state !== "failed");
    return [...messages, ...onTheirWay.map(({ message }) => message)];
  }

  get latestMessage(): DmMessage | undefined {
    const { outgoing, latestArrived } = this;
    const onItsWay = outgoing.findLast(({ state }) => state !== "failed");
    const own =
      onItsWay ?? outgoing.findLast((unsent) => !latestArrived || isBefore(latestArrived, unsent));
    return own?.message ?? latestArrived;
  }

  /** Whether the server may have messages from before the first of these. */
  get hasOlder(): boolean {
    return !this.isWhole && this.olderBefore > 1;
  }

  /** The place before which the server is asked for older ones. */
  get olderBefore(): number {
    return this.oldestSeq || this.pageStart;
  }

  get oldestSeq(): number {
    return this.arrived[0]?.seq ?? 0;
  }

  get newestSeq(): number {
    return this.arrived.at(-1)?.seq ?? 0;
  }

  /** The place of the newest message that the server is known to have. */
  get latestSeq(): number {
    return Math.max(this.newestSeq, this.preview?.seq ?? 0);
  }

  /** Whether the server has newer messages, or some between those that are here. */
  get isBehind(): boolean {
    return this.latestArrived !== this.arrived.at(-1) || this.placeAfterGap !== undefined;
  }

  /**
   * Whether the newest message is here and something may be unread. Also without a count: the phone doesn't
   * count what came while it wasn't listening.
   */
  get mayBeUnread(): boolean {
    const { serverId, newestSeq, latestSeq, readSeq, unreadCount } = this;
    return serverId !== "" && newestSeq === latestSeq && (unreadCount > 0 || latestSeq > readSeq);
  }

  private get latestArrived(): DmMessage | undefined {
    const { preview, arrived } = this;
    const last = arrived.at(-1);
    return preview && (!last || compareDmMessages(preview, last) > 0) ? preview : last;
  }

  /** Takes what the server's list tells. */
  update(listed: DirectConversation): void {
    const { id, peer, latest, unreadCount } = listed;
    const listedSeq = latest?.seq ?? 0;
    // An answer that was long on its way knows less than the messages that came meanwhile.
    if (unreadCount !== undefined && listedSeq >= this.latestSeq)
      this.unreadCount = listedSeq > 0 && listedSeq <= this.readSeq ? 0 : unreadCount;
    this.serverId = id;
    this.introduce({ name: peer.name, avatar: peer.avatarUrl });
    this.mode = modeOf(listed.isStranger);
    this.isBlocked = listed.isBlocked;
    if (latest && latest.seq >= this.latestSeq) this.preview = fromServer(latest);
  }

  /** A name or picture that is given counts. */
  introduce({ name, avatar }: Partial<DmUser>): void {
    const { peer } = this;
    const known = {
      ...peer,
      name: name?.trim() || peer.name,
      avatar: avatar?.trim() || peer.avatar,
    };
    if (known.name !== peer.name || known.avatar !== peer.avatar) this.peer = known;
  }

  /**
   * Adds what the server has, in the order of its places. Gives what of it is news, and the own messages
   * that have thereby arrived.
   */
  receive(messages: readonly DmMessage[]) {
    const { all, news } = mergeInOrder(this.arrived, messages);
    this.arrived = all;
    // Nobody has to read what they wrote.
    for (const message of news)
      if (message.seq === this.readSeq + 1 && this.isOwn(message)) this.readSeq++;
    const arrived = [
      ...this.outgoing.filter(({ message }) => messages.some(this.isSameAs(message))),
      ...this.unmarkedAmong(news),
    ];
    for (const outgoing of arrived) {
      outgoing.dispatch("acknowledged");
      this.remove(outgoing);
    }
    return { news, arrived };
  }

  /** The place before which messages are missing, if any are: the last such place. */
  get placeAfterGap(): number | undefined {
    const { arrived } = this;
    const index = arrived.findLastIndex(({ seq }, at) => at > 0 && arrived[at - 1]!.seq < seq - 1);
    return arrived[index]?.seq;
  }

  /** To be called with where the server has the page before the first of these. */
  turnTo(pageStart: number): void {
    this.pageStart = pageStart;
  }

  /** Lets go of what lies before a place, to be loaded again when somebody looks for it. */
  forgetBefore(place: number): void {
    this.arrived = this.arrived.filter(({ seq }) => seq >= place);
    this.isWhole = false;
  }

  endHere(): void {
    this.isWhole = true;
  }

  block(isBlocked: boolean): void {
    this.isBlocked = isBlocked;
  }

  /** All up to a place was read, on whichever device. */
  markRead(readSeq = this.latestSeq, unreadCount = 0): void {
    this.readSeq = Math.max(this.readSeq, readSeq);
    this.unreadCount = unreadCount;
  }

  /** What `update` takes, for another start. */
  get record(): DirectConversation {
    const { serverId, peer, mode, isBlocked, unreadCount, latestArrived } = this;
    return {
      id: serverId,
      peer: { id: peer.id, name: peer.name, avatarUrl: peer.avatar },
      isStranger: mode === "strangerLocked",
      isBlocked,
      unreadCount,
      latest: latestArrived,
    };
  }

  /** Told by the peer's id: the own one that the server uses may not be known yet, as without a network. */
  isOwn({ senderId, receiverId }: DmMessage): boolean {
    return receiverId === this.peer.id || senderId !== this.peer.id;
  }

  /** Whether an own message is here, arrived or not. */
  has(own: DmMessage): boolean {
    return [...this.arrived, ...this.outgoing.map(({ message }) => message)].some(
      this.isSameAs(own),
    );
  }

  /** Puts an own message last. */
  add(outgoing: OutgoingMessage): void {
    this.outgoing = [...this.outgoing.filter((other) => other !== outgoing), outgoing];
  }

  outgoingWith(clientMessageId: string): OutgoingMessage | undefined {
    return this.outgoing.find(({ message }) => message.clientMessageId === clientMessageId);
  }

  /** Takes back an own message that hasn't arrived. */
  remove(unsent: OutgoingMessage): void {
    this.outgoing = this.outgoing.filter((outgoing) => outgoing !== unsent);
  }

  /** Own messages that have come back without their marks: each stands for one that says the same. */
  private unmarkedAmong(news: readonly DmMessage[]): OutgoingMessage[] {
    const waiting = new Set(this.outgoing);
    return news.flatMap((message) => {
      if (message.clientMessageId || !this.isOwn(message)) return [];
      const same = [...waiting].find((outgoing) => saysTheSame(outgoing.message, message));
      if (same) waiting.delete(same);
      return same ?? [];
    });
  }

  /** An own message goes by its sender's mark, whether it has arrived or not. */
  private isSameAs({ clientMessageId }: DmMessage) {
    return (other: DmMessage) => other.clientMessageId === clientMessageId && this.isOwn(other);
  }
}

/** Whether the server had the message when an own one failed. */
const isBefore = (message: DmMessage, { afterSeq, message: unsent }: OutgoingMessage): boolean =>
  message.seq > 0
    ? message.seq <= afterSeq
    : message.id !== "" && message.createdAt <= unsent.createdAt;

const saysTheSame = (one: DmMessage, other: DmMessage): boolean =>
  one.type === other.type &&
  one.content === other.content &&
  Math.abs(one.createdAt.getTime() - other.createdAt.getTime()) <= SAME_MS;
