import { makeAutoObservable, observableRef } from "mobx";
import type { DirectConversation } from "../api/directMessages";
import { type DmMessage, fromServer } from "./DmMessage";
import { mergeInOrder } from "./mergeInOrder";
import type { OutgoingMessage } from "./OutgoingMessage";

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
    const { arrived, outgoing } = this;
    if (outgoing.length === 0) return arrived;
    const messages = [...arrived];
    const failed = outgoing.filter(({ state }) => state === "failed");
    for (const { afterSeq, message } of failed.toReversed()) {
      // The messages around it may not be loaded yet.
      if (this.hasOlder && afterSeq < this.oldestSeq - 1) continue;
      const before = messages.findLastIndex(({ seq }) => seq > 0 && seq <= afterSeq);
      messages.splice(before + 1, 0, message);
    }
    const onTheirWay = outgoing.filter(({ state }) => state !== "failed");
    return [...messages, ...onTheirWay.map(({ message }) => message)];
  }

  get latestMessage(): DmMessage | undefined {
    const { outgoing, latestSeq, latestArrived } = this;
    const onItsWay = outgoing.findLast(({ state }) => state !== "failed");
    const own = onItsWay ?? outgoing.findLast(({ afterSeq }) => afterSeq >= latestSeq);
    return own?.message ?? latestArrived;
  }

  /** Whether the server may have messages from before the first of these. */
  get hasOlder(): boolean {
    return !this.isWhole && this.oldestSeq > 1;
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
    return this.latestSeq > this.newestSeq || this.placeAfterGap !== undefined;
  }

  /** Also without a count: the phone doesn't count what came while it wasn't listening. */
  get mayBeUnread(): boolean {
    return this.unreadCount > 0 || this.latestSeq > this.readSeq;
  }

  private get latestArrived(): DmMessage | undefined {
    const { preview, newestSeq, arrived } = this;
    return preview && preview.seq > newestSeq ? preview : arrived.at(-1);
  }

  /** Takes what the server's list tells. */
  update(listed: DirectConversation): void {
    const { id, peer, latest, unreadCount } = listed;
    const listedSeq = latest?.seq ?? 0;
    // An answer that was long on its way knows less than the messages that came meanwhile.
    if (unreadCount !== undefined && listedSeq >= this.latestSeq)
      this.unreadCount = listedSeq <= this.readSeq ? 0 : unreadCount;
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
    const arrived = this.outgoing.filter(({ message }) => messages.some(this.isSameAs(message)));
    for (const outgoing of arrived) this.remove(outgoing);
    return { news, arrived };
  }

  /** The place before which messages are missing, if any are: the last such place. */
  get placeAfterGap(): number | undefined {
    const { arrived } = this;
    const index = arrived.findLastIndex(({ seq }, at) => at > 0 && arrived[at - 1]!.seq < seq - 1);
    return arrived[index]?.seq;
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
    return this.messages.some(this.isSameAs(own));
  }

  /** Puts an own message last. */
  add(outgoing: OutgoingMessage): void {
    this.outgoing = [...this.outgoing.filter((other) => other !== outgoing), outgoing];
  }

  outgoingWith(clientMessageId: string): OutgoingMessage | undefined {
    return this.outgoing.find(({ message }) => message.clientMessageId === clientMessageId);
  }

  private remove(arrived: OutgoingMessage): void {
    arrived.dispatch("acknowledged");
    this.outgoing = this.outgoing.filter((outgoing) => outgoing !== arrived);
  }

  /** An own message goes by its sender's mark, whether it has arrived or not. */
  private isSameAs({ clientMessageId }: DmMessage) {
    return (other: DmMessage) => other.clientMessageId === clientMessageId && this.isOwn(other);
  }
}
