import { makeAutoObservable, observableRef } from "mobx";
import { compareDmMessages, type DirectConversation } from "../api/directMessages";
import { type DmMessage, fromServer } from "./DmMessage";
import { mergeInOrder } from "./mergeInOrder";
import type { OutgoingMessage } from "./OutgoingMessage";

/**
 * Some servers return an own message without its `clientMessageId`. It is then recognised by its content, if
 * the times differ by no more than this.
 */
const SAME_MS = 300_000;

/** The other person in a conversation. */
export interface DmUser {
  readonly id: string;
  readonly name: string;
  readonly avatar: string;
}

/** Strangers are "locked", and listed apart, until both people know each other. */
export type DmChatMode = "strangerLocked" | "strangerUnlocked" | "friend";

export const modeOf = (isStranger: boolean): DmChatMode =>
  isStranger ? "strangerLocked" : "friend";

/** The conversation of the signed-in person with one other. There is one object for each `peer`. */
export class DmConversation {
  peer: DmUser;
  /** The server's id of the conversation; empty until the server knows of it. */
  serverId = "";
  mode: DmChatMode = "strangerLocked";
  unreadCount = 0;
  isBlocked = false;

  /** All messages up to this number have been read. */
  private readSeq = 0;
  /** The loaded messages that the server has, sorted by their numbers (`seq`). */
  private arrived: readonly DmMessage[] = [];
  private outgoing: readonly OutgoingMessage[] = [];
  /** The newest message by the server's list of conversations. Its text may be cut short. */
  private preview: DmMessage | undefined = undefined;
  /** Whether the server has no messages older than the loaded ones. */
  private isWhole = false;
  /** The server's cursor for the next older page, needed if messages have no numbers. */
  private olderPageSeq = 0;

  constructor(peer: DmUser) {
    this.peer = peer;
    makeAutoObservable<this, "arrived" | "outgoing" | "preview">(this, {
      peer: observableRef,
      arrived: observableRef,
      outgoing: observableRef,
      preview: observableRef,
    });
  }

  /** All messages on show, the oldest first. Each change gives a new array. */
  get messages(): readonly DmMessage[] {
    const { arrived } = this;
    const outgoing = this.outgoing.filter(({ message }) => message.content);
    if (outgoing.length === 0) return arrived;
    const messages = [...arrived];
    const failed = outgoing.filter(({ state }) => state === "failed");
    for (const unsent of failed.toReversed()) {
      // Leaves out a failed message whose neighbours aren't loaded yet.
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

  /** Whether the server may have messages older than the loaded ones. */
  get hasOlder(): boolean {
    return !this.isWhole && this.olderBefore > 1;
  }

  /** The number before which to ask the server for older messages. */
  get olderBefore(): number {
    return this.oldestSeq || this.olderPageSeq;
  }

  get oldestSeq(): number {
    return this.arrived[0]?.seq ?? 0;
  }

  get newestSeq(): number {
    return this.arrived.at(-1)?.seq ?? 0;
  }

  /** The number of the newest message that the server is known to have. */
  get latestSeq(): number {
    return Math.max(this.newestSeq, this.preview?.seq ?? 0);
  }

  /** Whether the server has newer messages than the loaded ones, or some in a gap between them. */
  get isBehind(): boolean {
    return this.latestArrived !== this.arrived.at(-1) || this.seqAfterGap !== undefined;
  }

  /**
   * Whether the newest message is loaded and something may be unread. The count alone doesn't tell, since
   * messages that came while the phone was offline may not be counted.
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

  /** Updates the conversation with its record from the server's list. */
  update(listed: DirectConversation): void {
    const { id, peer, latest, unreadCount } = listed;
    const listedSeq = latest?.seq ?? 0;
    // Keeps the count if newer messages have come while this answer was on its way.
    if (unreadCount !== undefined && listedSeq >= this.latestSeq)
      this.unreadCount = listedSeq > 0 && listedSeq <= this.readSeq ? 0 : unreadCount;
    this.serverId = id;
    this.introduce({ name: peer.name, avatar: peer.avatarUrl });
    this.mode = modeOf(listed.isStranger);
    this.isBlocked = listed.isBlocked;
    if (latest && latest.seq >= this.latestSeq) this.preview = fromServer(latest);
  }

  /** Updates the peer's name and picture, each unless it is missing or blank. */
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
   * Adds messages from the server. Returns the ones that are new here as `news`, and the outgoing messages
   * that turn out to have reached the server as `arrived`.
   */
  receive(messages: readonly DmMessage[]) {
    const { all, news } = mergeInOrder(this.arrived, messages);
    this.arrived = all;
    // Counts own messages as read.
    for (const message of news)
      if (message.seq === this.readSeq + 1 && this.isOwn(message)) this.readSeq++;
    const arrived = [
      ...this.outgoing.filter(({ message }) => messages.some(this.isSameAs(message))),
      ...this.returnedWithoutId(news),
    ];
    for (const outgoing of arrived) {
      outgoing.dispatch("acknowledged");
      this.remove(outgoing);
    }
    return { news, arrived };
  }

  /** The number of the first message after the last gap; undefined if no messages are missing. */
  get seqAfterGap(): number | undefined {
    const { arrived } = this;
    const index = arrived.findLastIndex(({ seq }, at) => at > 0 && arrived[at - 1]!.seq < seq - 1);
    return arrived[index]?.seq;
  }

  /** Notes the cursor for the next older page. */
  noteOlderPage(olderPageSeq: number): void {
    this.olderPageSeq = olderPageSeq;
  }

  /** Drops the loaded messages before a number. They are loaded again when somebody scrolls up to them. */
  forgetBefore(first: number): void {
    this.arrived = this.arrived.filter(({ seq }) => seq >= first);
    this.isWhole = false;
  }

  markWhole(): void {
    this.isWhole = true;
  }

  block(isBlocked: boolean): void {
    this.isBlocked = isBlocked;
  }

  /** Marks the messages up to a number as read, whether on this device or on another. */
  markRead(readSeq = this.latestSeq, unreadCount = 0): void {
    this.readSeq = Math.max(this.readSeq, readSeq);
    this.unreadCount = unreadCount;
  }

  /** The conversation as `update` takes it, to be stored for the next start. */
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

  /**
   * Compares with the peer's id, since the server's id for the signed-in person may be unknown, as when
   * offline.
   */
  isOwn({ senderId, receiverId }: DmMessage): boolean {
    return receiverId === this.peer.id || senderId !== this.peer.id;
  }

  /** Whether an own message is in this conversation, arrived or not. */
  has(own: DmMessage): boolean {
    return [...this.arrived, ...this.outgoing.map(({ message }) => message)].some(
      this.isSameAs(own),
    );
  }

  /** Adds an outgoing message, or moves it to the end. */
  add(outgoing: OutgoingMessage): void {
    this.outgoing = [...this.outgoing.filter((other) => other !== outgoing), outgoing];
  }

  outgoingWith(clientMessageId: string): OutgoingMessage | undefined {
    return this.outgoing.find(({ message }) => message.clientMessageId === clientMessageId);
  }

  /** Removes an outgoing message that has arrived or was given up. */
  remove(unsent: OutgoingMessage): void {
    this.outgoing = this.outgoing.filter((outgoing) => outgoing !== unsent);
  }

  /** Finds the outgoing messages that the server returned without a `clientMessageId`, by their content. */
  private returnedWithoutId(news: readonly DmMessage[]): OutgoingMessage[] {
    const waiting = new Set(this.outgoing);
    return news.flatMap((message) => {
      if (message.clientMessageId || !this.isOwn(message)) return [];
      const same = [...waiting].find((outgoing) => saysTheSame(outgoing.message, message));
      if (same) waiting.delete(same);
      return same ?? [];
    });
  }

  /** Compares own messages by `clientMessageId`, which stays the same once the server has them. */
  private isSameAs({ clientMessageId }: DmMessage) {
    return (other: DmMessage) => other.clientMessageId === clientMessageId && this.isOwn(other);
  }
}

/** Whether `message` was there before the own message `unsent` failed, and so is shown above it. */
const isBefore = (message: DmMessage, { afterSeq, message: unsent }: OutgoingMessage): boolean =>
  message.seq > 0
    ? message.seq <= afterSeq
    : message.id !== "" && message.createdAt <= unsent.createdAt;

const saysTheSame = (one: DmMessage, other: DmMessage): boolean =>
  one.type === other.type &&
  one.content === other.content &&
  Math.abs(one.createdAt.getTime() - other.createdAt.getTime()) <= SAME_MS;
