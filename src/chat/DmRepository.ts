/*
 * Keeps one account's conversations in a map and merges into it what comes from the archive, the
 * server's list and the live socket. Every load first waits for the archive, then asks the server.
 * `DmHistories` handles the messages of a conversation and `DmCourier` the sending, while `hear`
 * passes each socket frame to the right place. When news doesn't fit what is known, or the socket
 * reconnects, `#recover` loads everything again. All long-lived work hangs on one scope, which
 * `close` ends.
 */
import { makeAutoObservable, reaction } from "mobx";
import {
  type DirectConversation,
  getConversations,
  reportRead,
  unblockConversation,
} from "../api/directMessages";
import { isMe } from "../api/isMe";
import { session } from "../api/Session";
import { getUserInfoAll } from "../api/users";
import { bestEffort } from "../kernel/bestEffort";
import { Scope } from "../kernel/Scope";
import { liveSocket } from "../services/LiveSocket";
import { DmArchive } from "./DmArchive";
import { DmConversation, type DmUser, modeOf } from "./DmConversation";
import { DmCourier } from "./DmCourier";
import { DmHistories } from "./DmHistories";
import { type DmMessage, type DmMessageType, fromServer } from "./DmMessage";
import { DmRepositoryException, noPictureSent, noRoom, retryFailed } from "./DmRepositoryException";
import { OutgoingMessage, timeOfWriting } from "./OutgoingMessage";
import { OutgoingPicture } from "./OutgoingPicture";
import { type DmNews, readDmNews } from "./readDmNews";
import { showPictures } from "./showPictures";

/**
 * The wait doubles after each failed recovery: 3000, 6000, then 12000 ms.
 */
const FIRST_WAIT_MS = 3000;

export class DmRepository {
  /** The login service's id. The API may use another id. */
  readonly accountId: string;
  /**
   * The key is the other person's id, so a search by `serverId` has to scan the values.
   */
  private readonly all = new Map<string, DmConversation>();

  readonly #scope = new Scope();
  readonly #archive: DmArchive;
  readonly #courier: DmCourier;
  readonly #restored: Promise<void>;
  readonly #histories: DmHistories;
  /**
   * Set by the first load. Until then, a reconnect starts no recovery.
   */
  #isInUse = false;

  constructor(accountId: string, { answerMs }: { answerMs?: number } = {}) {
    this.accountId = accountId;
    makeAutoObservable(this);
    const { signal } = this.#scope;
    const archive = (this.#archive = new DmArchive(accountId));
    this.#histories = new DmHistories(archive, signal);
    const reconcile = (conversation: DmConversation) => this.loadMessages(conversation);
    this.#courier = new DmCourier({ socket: liveSocket, archive, signal, reconcile, answerMs });
    // Started once and kept as a promise, so that each load can wait for the same reading. It
    // needs `#archive`, which must be set before.
    this.#restored = this.#restoreConversations();
    bestEffort(archive.deleteStrayPictures());

    const isBack = () => session.currentUser?.id === accountId;
    this.#scope.add(session.onPersonChange(() => isBack() && archive.reopen()));
    this.#scope.add(liveSocket.frames.listen((frame) => this.hear(readDmNews(frame))));
    // A reaction runs only when the value changes, so a socket that is already connected triggers
    // nothing here.
    this.#scope.add(
      reaction(
        () => liveSocket.isConnected,
        (connected) => connected && this.#isInUse && void this.#recover(),
      ),
    );
  }

  /** Leaves out chats that were only opened. */
  get conversations(): DmConversation[] {
    return this.sorted.filter(
      ({ isBlocked, serverId, latestMessage }) => !isBlocked && (serverId || latestMessage),
    );
  }

  get lockedStrangers(): DmConversation[] {
    return this.conversations.filter(({ mode }) => mode === "strangerLocked");
  }

  get blockedConversations(): DmConversation[] {
    return this.sorted.filter(({ isBlocked }) => isBlocked);
  }

  /**
   * Newest first. `isMe` decides who is the person themselves, because the API's id may differ
   * from `accountId`.
   */
  private get sorted(): DmConversation[] {
    const withOthers = [...this.all.values()].filter(({ peer }) => !isMe(peer.id));
    return withOthers.toSorted((a, b) => b.latestTime - a.latestTime);
  }

  /** Also sends messages that a closed tab left unsent, or marks them as failed. */
  async loadConversations(): Promise<void> {
    await this.#restore();
    // Starts with every conversation that has a server id and loses those that the pages name.
    // What is left after the last page is no longer on the server's list. If a page fails, the
    // method throws before anything is unlisted.
    const unlisted = new Set([...this.all.values()].filter(({ serverId }) => serverId));
    const withoutLatest: DmConversation[] = [];
    let cursor: string | undefined;
    do {
      const page = await getConversations(cursor, this.#scope.signal);
      const listed = page.conversations.map((record) => {
        const conversation = this.learn(record);
        unlisted.delete(conversation);
        if (!record.latest && !record.isBlocked) withoutLatest.push(conversation);
        return conversation;
      });
      // Stored page by page, so a later page that fails doesn't cost the earlier ones.
      this.#remember(listed);
      cursor = page.nextCursor;
    } while (cursor);
    for (const conversation of unlisted) conversation.unlist();
    this.#remember([...unlisted]);
    // The history has the latest messages that the list doesn't name.
    bestEffort(this.#histories.catchUpInTurn(withoutLatest));
  }

  /** The `id` may be the other person's, or the server's id of a known conversation. */
  conversationWith({ id, ...details }: Pick<DmUser, "id"> & Partial<DmUser>): DmConversation {
    // An id that matches neither a person nor a server id is taken for a new person's id. The id
    // also serves as the name until details arrive.
    const present =
      this.all.get(id) ?? [...this.all.values()].find(({ serverId }) => serverId === id);
    const conversation = present ?? new DmConversation({ id, name: id, avatar: "" });
    conversation.introduce(details);
    if (!present) this.all.set(id, conversation);
    return conversation;
  }

  async loadMessages(conversation: DmConversation): Promise<void> {
    await this.#restore();
    await this.#histories.open(conversation);
    // A conversation without a server id may be on the server's list already, and `learn` would
    // then update this same object.
    if (!conversation.serverId) await this.loadConversations();
    await this.#histories.catchUp(conversation);
    // Not awaited: the messages are ready without the person's current name and avatar.
    bestEffort(this.#introduce(conversation));
  }

  loadOlderMessages(conversation: DmConversation): Promise<void> {
    return this.#histories.loadOlder(conversation);
  }

  /** Resolves once the server has the message. */
  sendText(conversation: DmConversation, text: string): Promise<void> {
    // The draft is made before anything is awaited, so texts sent in a row get their times in the
    // order of the calls.
    return this.#courier.deliver(conversation, this.#draft(conversation, "text", text));
  }

  async sendImages(conversation: DmConversation, images: readonly File[]): Promise<void> {
    const messages = images.map((image) => this.#draft(conversation, "image", "", image));
    // Stores the messages before their large pictures, since the person may close the app right away.
    const kept = this.#archive.keepOutgoing(conversation.record, messages).catch(() => {});
    // Sending starts before the storing ends, and the courier gets `kept` to go by. `allSettled`
    // also takes care of rejections that come while the lines below still wait.
    const deliveries = Promise.allSettled(
      messages.map((message) => this.#courier.deliver(conversation, message, { kept })),
    );
    void showPictures(messages);
    await kept;
    if (this.#scope.ended) return;
    // A message whose picture is already uploaded has none left, and so nothing to store.
    const pictures = messages.flatMap(({ picture }) => picture ?? []);
    // A picture that can't be stored raises the error at once, but the deliveries go on.
    await Promise.all(pictures.map((picture) => this.#archive.keepPicture(picture))).catch(() => {
      throw noRoom();
    });
    const results = await deliveries;
    // One delivered picture is enough to resolve. The others show their failure on their own
    // messages.
    if (results.every(({ status }) => status === "rejected")) throw noPictureSent();
  }

  async retryMessage(conversation: DmConversation, message: DmMessage): Promise<void> {
    const outgoing = conversation.outgoingWith(message.clientMessageId);
    // `retry` returns false unless the message has failed, so a second tap during a retry sends
    // nothing.
    if (outgoing?.retry())
      await this.#courier.deliver(conversation, outgoing, { otherwise: retryFailed });
  }

  removeMessage(conversation: DmConversation, message: DmMessage): void {
    const outgoing = conversation.outgoingWith(message.clientMessageId);
    // A message that is waiting or under way can't be removed, since the courier may still deliver
    // it.
    if (outgoing?.state !== "failed") return;
    conversation.remove(outgoing);
    bestEffort(this.#archive.deleteOutgoing(outgoing));
  }

  markRead(conversation: DmConversation): void {
    if (!conversation.mayBeUnread) return;
    // Marks the conversation here first, without waiting for the server, and then stores the new
    // state.
    conversation.markRead();
    const { serverId, latestSeq } = conversation;
    bestEffort(reportRead(serverId, latestSeq, this.#scope.signal));
    this.#remember([conversation]);
  }

  async unblockPeer(conversation: DmConversation): Promise<void> {
    // Shows the change at once and takes it back if the server refuses. The loading of messages
    // isn't awaited, so its failure can't block the person again.
    conversation.block(false);
    try {
      await unblockConversation(conversation.serverId, this.#scope.signal);
      bestEffort(this.loadMessages(conversation));
    } catch (error) {
      conversation.block(true);
      throw error;
    }
  }

  close(): void {
    this.#scope.end();
  }

  /**
   * Archived records and listed ones both come through here, so they end up in the same object for
   * the same person.
   */
  private learn(record: DirectConversation): DmConversation {
    const conversation = this.conversationWith({ id: record.peer.id });
    conversation.update(record);
    return conversation;
  }

  #draft(
    conversation: DmConversation,
    type: DmMessageType,
    content: string,
    image?: File,
  ): OutgoingMessage {
    // The socket's answers name this id, which is how `hear` finds the message to accept or
    // refuse. The server's `id` and `seq` stay empty and 0 in a draft.
    const clientMessageId = crypto.randomUUID();
    const picture = image && new OutgoingPicture(nameAfter(clientMessageId, image));
    const message: DmMessage = {
      id: "",
      clientMessageId,
      senderId: this.accountId,
      receiverId: conversation.peer.id,
      type,
      content,
      createdAt: timeOfWriting(),
      seq: 0,
      status: "sending",
      errorMessage: "",
    };
    return new OutgoingMessage(message, conversation.latestSeq, picture);
  }

  /**
   * The stored conversations are read once, but the unsent messages are taken again on every load.
   */
  async #restore(): Promise<void> {
    this.#isInUse = true;
    await this.#restored;
    await this.#restoreOutgoing();
  }

  async #restoreConversations(): Promise<void> {
    for (const record of await this.#archive.conversations()) this.learn(record);
  }

  async #restoreOutgoing(): Promise<void> {
    const left = new Map<DmConversation, OutgoingMessage[]>();
    // The filter also adds each message to its conversation. Those already there are skipped,
    // otherwise a later load would show and send them twice.
    const unsent = (await this.#archive.takeOutgoing()).filter((outgoing) => {
      const conversation = this.conversationWith({ id: outgoing.message.receiverId });
      if (conversation.has(outgoing.message)) return false;
      conversation.add(outgoing);
      // Failed messages are shown again but not resumed. They wait for `retryMessage`.
      if (outgoing.state === "waiting")
        left.set(conversation, [...(left.get(conversation) ?? []), outgoing]);
      return true;
    });
    for (const [conversation, messages] of left) this.#courier.resume(conversation, messages);
    await showPictures(unsent);
  }

  async #recover(waitMs = FIRST_WAIT_MS): Promise<void> {
    try {
      await this.loadConversations();
      await this.#histories.catchUpAll();
    } catch {
      // If the socket is down when the wait ends, the chain stops here. The reaction in the
      // constructor starts a new one, again at 3000 ms, once it reconnects.
      const again = () => liveSocket.isConnected && void this.#recover(waitMs * 2);
      this.#scope.after(waitMs, again);
    }
  }

  /**
   * A frame that `readDmNews` gives no news for matches no kind and is ignored.
   */
  private hear(news: DmNews | undefined): void {
    if (news?.kind === "message") this.receive(news);
    if (news?.kind === "accepted") this.#courier.accept(news.clientMessageId);
    if (news?.kind === "refused")
      this.#courier.refuse(news.clientMessageId, new DmRepositoryException(news.text));
    if (news?.kind === "read") {
      const read = [...this.all.values()].find(({ serverId }) => serverId === news.conversationId);
      read?.markRead(news.readSeq, news.unreadCount);
    }
    if (news?.kind === "relation" && this.all.has(news.peerId)) void this.#recover();
    if (news?.kind === "incomplete") void this.#recover();
  }

  private receive({ message, conversationId, isStranger }: DmNews & { kind: "message" }): void {
    const { senderId, receiverId, seq } = message;
    const isOwn = isMe(senderId);
    const peerId = isOwn ? receiverId : senderId;
    if (!peerId) return void this.#recover();
    // Must be read before `conversationWith`, which adds the person to the map.
    const isKnown = this.all.has(peerId);
    const conversation = this.conversationWith({ id: peerId });
    // Also read before `take` adds the message, so that the checks below compare it with the
    // earlier state.
    const { latestSeq, newestSeq } = conversation;
    if (conversationId) conversation.serverId = conversationId;
    if (isStranger !== undefined) conversation.mode = modeOf(isStranger);
    // With a `latestSeq` of 7, seq 8 is new and a repeated 7 isn't, so it doesn't raise the unread
    // count twice. Without a positive seq, the message's id decides.
    const isNew =
      seq > 0 ? seq > latestSeq : !conversation.messages.some(({ id }) => id === message.id);
    if (!isOwn && isNew) conversation.unreadCount++;
    this.#histories.take(conversation, [fromServer(message)]);

    // With a `newestSeq` of 7, seq 8 follows directly, but seq 9 shows that 8 was missed and has
    // to be fetched.
    const isGap = this.#histories.isOpen(conversation) && seq > newestSeq + 1;
    if (!isKnown || isGap) void this.#recover();
  }

  #remember(conversations: readonly DmConversation[]): void {
    const records = conversations.map(({ record }) => record);
    if (records.length > 0) bestEffort(this.#archive.keepConversations(records));
  }

  async #introduce(conversation: DmConversation): Promise<void> {
    const { name, avatarUrl } = await getUserInfoAll(conversation.peer.id);
    conversation.introduce({ name, avatar: avatarUrl });
  }
}

/** Names a picture after its message, so that no two have the same name. */
function nameAfter(id: string, image: File): File {
  // "a.b.png" gives ".png", and a name without an ending gets ".jpg".
  const [ending = ".jpg"] = /\.\w+$/.exec(image.name) ?? [];
  // Without `lastModified`, the new file would carry the current time.
  return new File([image], id + ending, { type: image.type, lastModified: 0 });
}
