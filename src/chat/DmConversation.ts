import { makeAutoObservable, observableRef } from "mobx";
import {
  compareDmMessages,
  type DirectConversation,
  type DirectMessage,
} from "../api/directMessages";
import { type DmMessage, fromServer } from "./DmMessage";
import { mergeInOrder } from "./mergeInOrder";
import type { OutgoingMessage } from "./OutgoingMessage";

/**
 * Some servers return an own message without its `clientMessageId`. It is then recognised by its content, if
 * the times differ by no more than this.
 */
const SAME_MS = 300_000;

export interface DmUser {
  readonly id: string;
  readonly name: string;
  readonly avatar: string;
}

/** "strangerLocked" conversations are listed apart. */
export type DmChatMode = "strangerLocked" | "strangerUnlocked" | "friend";

export const modeOf = (isStranger: boolean): DmChatMode =>
  isStranger ? "strangerLocked" : "friend";

export class DmConversation {
  peer: DmUser;
  serverId = "";
  mode: DmChatMode = "strangerLocked";
  unreadCount = 0;
  isBlocked = false;

  /** The signed-in person has read the messages up to this `seq`, and maybe later ones. */
  private readSeq = 0;
  /** The loaded messages that the server has, own ones too, the oldest first. */
  private arrived: readonly DmMessage[] = [];
  private outgoing: readonly OutgoingMessage[] = [];
  /** From the list of conversations, where texts may be cut short. */
  private preview: DmMessage | undefined = undefined;
  /** Whether a request for messages older than the loaded ones has found none. */
  private isWhole = false;
  /** The server's cursor for the next older page, needed if the messages have no `seq`. */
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

  /** 0 without messages. */
  get latestTime(): number {
    return this.latestMessage?.createdAt.getTime() ?? 0;
  }

  get hasOlder(): boolean {
    return !this.isWhole && this.olderBefore > 1;
  }

  /** Older messages are requested from below this `seq`. */
  get olderBefore(): number {
    return this.oldestSeq || this.olderPageSeq;
  }

  get oldestSeq(): number {
    return this.arrived[0]?.seq ?? 0;
  }

  get newestSeq(): number {
    return this.arrived.at(-1)?.seq ?? 0;
  }

  get latestSeq(): number {
    return Math.max(this.newestSeq, this.preview?.seq ?? 0);
  }

  /** Always true without numbers, which would show what is missing before the latest message. */
  get isBehind(): boolean {
    return (
      !this.newestSeq ||
      this.latestArrived !== this.arrived.at(-1) ||
      this.seqAfterGap !== undefined
    );
  }

  get mayBeUnread(): boolean {
    const { serverId, newestSeq, latestSeq, readSeq, unreadCount } = this;
    return serverId !== "" && newestSeq === latestSeq && (unreadCount > 0 || latestSeq > readSeq);
  }

  private get latestArrived(): DmMessage | undefined {
    const { preview, arrived } = this;
    const last = arrived.at(-1);
    return preview && (!last || compareDmMessages(preview, last) > 0) ? preview : last;
  }

  update(listed: DirectConversation): void {
    const { id, peer, latest, unreadCount } = listed;
    const listedSeq = latest?.seq ?? 0;
    // Ignores the listed count if newer messages have come since.
    if (unreadCount !== undefined && (!latest || listedSeq >= this.latestSeq))
      this.unreadCount = listedSeq > 0 && listedSeq <= this.readSeq ? 0 : unreadCount;
    this.serverId = id;
    this.introduce({ name: peer.name, avatar: peer.avatarUrl });
    this.mode = modeOf(listed.isStranger);
    this.isBlocked = listed.isBlocked;
    if (latest && latest.seq >= this.latestSeq) this.preview = fromServer(latest);
  }

  /** Call this if the server's list, which has all blocked people, lacks the conversation. */
  unlist(): void {
    this.isBlocked = false;
    if (!this.latestMessage) this.serverId = "";
  }

  introduce({ name, avatar }: Partial<DmUser>): void {
    const { peer } = this;
    const known = {
      ...peer,
      name: name?.trim() || peer.name,
      avatar: avatar?.trim() || peer.avatar,
    };
    if (known.name !== peer.name || known.avatar !== peer.avatar) this.peer = known;
  }

  /** `arrived` are the outgoing messages that are among `messages`. */
  receive(messages: readonly DmMessage[]) {
    const { all, news } = mergeInOrder(this.arrived, messages);
    this.arrived = all;
    // An own message counts as read if all messages before it were read.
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

  /** The `seq` of the message after the last gap between the loaded ones. */
  get seqAfterGap(): number | undefined {
    const { arrived } = this;
    const index = arrived.findLastIndex(({ seq }, at) => at > 0 && arrived[at - 1]!.seq < seq - 1);
    return arrived[index]?.seq;
  }

  noteOlderPage(olderPageSeq: number): void {
    this.olderPageSeq = olderPageSeq;
  }

  /** Only unloads the messages. They can be loaded again. */
  forgetBefore(first: number): void {
    this.arrived = this.arrived.filter(({ seq }) => seq >= first);
    this.isWhole = false;
  }

  /**
   * Unloads what is older than `first`, where the newest page begins, if messages may be missing before it. They
   * couldn't be found later without numbers.
   */
  forgetBeforeGap(first: DirectMessage): void {
    if (first.seq > 0 || this.arrived.some(({ id }) => id === first.id)) return;
    this.arrived = this.arrived.filter((message) => compareDmMessages(message, first) > 0);
    this.isWhole = false;
    this.olderPageSeq = 0;
  }

  markWhole(): void {
    this.isWhole = true;
  }

  block(isBlocked: boolean): void {
    this.isBlocked = isBlocked;
  }

  markRead(readSeq = this.latestSeq, unreadCount = 0): void {
    this.readSeq = Math.max(this.readSeq, readSeq);
    this.unreadCount = unreadCount;
  }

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

  /** Compares with the peer's id, since the signed-in person's own id may not be known yet. */
  isOwn({ senderId, receiverId }: DmMessage): boolean {
    return receiverId === this.peer.id || senderId !== this.peer.id;
  }

  has(own: DmMessage): boolean {
    return [...this.arrived, ...this.outgoing.map(({ message }) => message)].some(
      this.isSameAs(own),
    );
  }

  add(outgoing: OutgoingMessage): void {
    this.outgoing = [...this.outgoing.filter((other) => other !== outgoing), outgoing];
  }

  outgoingWith(clientMessageId: string): OutgoingMessage | undefined {
    return this.outgoing.find(({ message }) => message.clientMessageId === clientMessageId);
  }

  remove(unsent: OutgoingMessage): void {
    this.outgoing = this.outgoing.filter((outgoing) => outgoing !== unsent);
  }

  private returnedWithoutId(news: readonly DmMessage[]): OutgoingMessage[] {
    const waiting = new Set(this.outgoing);
    return news.flatMap((message) => {
      if (message.clientMessageId || !this.isOwn(message)) return [];
      const same = [...waiting].find((outgoing) => saysTheSame(outgoing.message, message));
      if (same) waiting.delete(same);
      return same ?? [];
    });
  }

  private isSameAs({ clientMessageId }: DmMessage) {
    return (other: DmMessage) => other.clientMessageId === clientMessageId && this.isOwn(other);
  }
}

/** Whether `message` belongs above the failed message `unsent`. */
const isBefore = (message: DmMessage, { afterSeq, message: unsent }: OutgoingMessage): boolean =>
  message.seq > 0
    ? message.seq <= afterSeq
    : message.id !== "" && message.createdAt <= unsent.createdAt;

const saysTheSame = (one: DmMessage, other: DmMessage): boolean =>
  one.type === other.type &&
  one.content === other.content &&
  Math.abs(one.createdAt.getTime() - other.createdAt.getTime()) <= SAME_MS;
