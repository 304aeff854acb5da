/*
 * Holds the state of one chat with a peer and carries out what its page asks for. Opening it waits
 * for an account's repository, then fixes that repository and its conversation for the chat's
 * lifetime and loads the latest messages. From then on actions compare the fixed repository with
 * the current one, so nothing is sent under an account that signed in later. Loading keeps
 * separate states for the latest and the older messages, and a return of the network retries
 * whichever has failed.
 */
import { makeAutoObservable, observableRef, runInAction, when } from "mobx";
import { messageOf } from "../../../api/ApiError";
import type { DmConversation } from "../../../chat/DmConversation";
import { type DmMessage, LONGEST_TEXT } from "../../../chat/DmMessage";
import { DmRepositories } from "../../../chat/DmRepositories";
import type { DmRepository } from "../../../chat/DmRepository";
import { notReady } from "../../../chat/DmRepositoryException";
import { now } from "../../../kernel/clock";
import { Scope } from "../../../kernel/Scope";
import { Unsent } from "../../../saved/Unsent";
import type { ChatVisit } from "../../../services/chatPage";
import { ownFace } from "../../../services/ownFace";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { blocksOf, keyOf, type MessageBlock } from "./MessageBlock";

export const ACCOUNT_CHANGED = "登录账号已切换，请重新进入会话";
const RETRY_PAUSE_MS = 2000;

type Loading = "idle" | "loading" | "failed";

export class DmChatController {
  readonly scope = new Scope();
  conversation: DmConversation | undefined = undefined;
  text = "";
  readonly isKept = true;
  latest: Loading = "loading";
  /** Why the latest messages couldn't be loaded, if `latest` is "failed". */
  failure: unknown = undefined;
  older: Loading = "idle";
  /**
   * Counts the older pages that have arrived; a failed attempt doesn't raise it.
   */
  olderPages = 0;

  #repository: DmRepository | undefined;
  #blocks: readonly MessageBlock[] = [];
  /**
   * The time of the last retry of a message, by its key.
   */
  readonly #retries = new Map<string, number>();
  readonly #visit: ChatVisit;
  readonly #unsent: Unsent;

  constructor(visit: ChatVisit) {
    this.#visit = visit;
    // The conversation is held by reference and not converted. Fields with # are not observable,
    // so views notice the start of the chat through `conversation`, not through the repository.
    makeAutoObservable(this, { conversation: observableRef, failure: observableRef });
    // The key contains the peer's id, so drafts to different people are kept apart.
    this.#unsent = new Unsent(() => `chat/${visit.peerId}`, this);
  }

  onOpen(): void {
    // A guest who opens the page may sign in here. The chat begins then.
    const whenReady = when(
      () => DmRepositories.current !== undefined,
      () => void this.begin(DmRepositories.current!),
    );
    // The wait, the draft keeper and the listener are all tied to the scope, so none of them
    // outlasts it.
    this.scope.add(whenReady);
    this.scope.add(this.#unsent.keep());
    addEventListener("online", () => this.recover(), { signal: this.scope.signal });
  }

  get peer() {
    // Until the chat begins, the name and picture that came with the visit stand in.
    const { peerId, name = "", avatar = "" } = this.#visit;
    return this.conversation?.peer ?? { id: peerId, name, avatar };
  }

  get owner() {
    const { name, avatarUrl } = ownFace("我");
    return { id: this.#repository?.accountId ?? "", name, avatar: avatarUrl };
  }

  /** Whether the account has signed out in this tab, or another has signed in, since the chat began. */
  get isExpired(): boolean {
    // A guest who is still waiting to sign in has no conversation yet and so doesn't count as
    // expired.
    return this.conversation !== undefined && DmRepositories.current !== this.#repository;
  }

  get newestMessage(): DmMessage | undefined {
    return this.conversation?.messages.at(-1);
  }

  get blocks(): readonly MessageBlock[] {
    // The previous blocks go in along with the messages, and the result is kept for the next call.
    this.#blocks = blocksOf(this.conversation?.messages ?? [], this.#blocks);
    return this.#blocks;
  }

  isOwn(message: DmMessage): boolean {
    return this.conversation?.isOwn(message) ?? false;
  }

  setText(text: string): void {
    this.text = text;
  }

  get unsent(): string | undefined {
    // An emptied field counts as no draft at all.
    return this.text || undefined;
  }

  resume(text = ""): void {
    this.text = text;
  }

  async load(): Promise<void> {
    const { conversation } = this;
    if (!conversation || this.isExpired) return;
    this.latest = "loading";
    try {
      await this.#repository!.loadMessages(conversation);
      // Code after an await is outside the action, so state changes there need one of their own.
      runInAction(() => (this.latest = "idle"));
    } catch (failure) {
      runInAction(() => {
        this.latest = "failed";
        this.failure = failure;
      });
      // The toast speaks of cached messages, so it needs some to be there. It is also left out
      // when the page has closed or the account has changed meanwhile.
      if (conversation.messages.length > 0 && !this.scope.ended && !this.isExpired)
        CustomSnackBar.showCenterToast("消息同步失败，当前显示本地缓存");
    }
  }

  async loadOlder(): Promise<void> {
    const { conversation } = this;
    // A running load blocks a second one, but a failed load may be tried again.
    if (!conversation?.hasOlder || this.older === "loading" || this.isExpired) return;
    this.older = "loading";
    try {
      await this.#repository!.loadOlderMessages(conversation);
      runInAction(() => {
        this.older = "idle";
        this.olderPages++;
      });
    } catch {
      runInAction(() => (this.older = "failed"));
    }
  }

  markRead(): void {
    if (!this.isExpired) this.#repository!.markRead(this.conversation!);
  }

  async sendText(): Promise<void> {
    const text = this.text.trim();
    // A blank text ends here without a toast, because placeToSend, which tells the user why
    // sending is impossible, isn't reached.
    const place = text && this.placeToSend();
    if (!place) return;
    // A text that is too long would fail on every attempt, so it never becomes a message.
    if (text.length > LONGEST_TEXT) return CustomSnackBar.showCenterToast("内容过长，请精简后重试");
    // Cleared before the request, so the user can write on while it runs; a failure doesn't put
    // the text back.
    this.text = "";
    // The chat marks a message that has failed.
    await place.repository.sendText(place.conversation, text).catch(() => {});
  }

  async sendPictures(pick: () => Promise<readonly File[]>): Promise<void> {
    const place = this.placeToSend();
    if (!place) return;
    const { repository, conversation } = place;
    if (conversation.isBlocked) return CustomSnackBar.showCenterToast("你已将对方加入黑名单");
    const pictures = await pick();
    // Choosing may take long, so the account is checked again. An empty choice returns before that
    // check and so causes no toast.
    if (pictures.length === 0 || !this.placeToSend()) return;
    try {
      await repository.sendImages(conversation, pictures);
    } catch (error) {
      CustomSnackBar.showCenterToast(messageOf(error));
    }
  }

  async retry(message: DmMessage): Promise<void> {
    const place = this.placeToSend();
    const key = keyOf(message);
    // A message without an earlier retry counts from 0 and passes. After a retry at 10000 ms, one
    // at 11500 is ignored and one at 12000 goes through.
    if (!place || now() - (this.#retries.get(key) ?? 0) < RETRY_PAUSE_MS) return;
    this.#retries.set(key, now());
    // The chat marks a message that has failed.
    await place.repository.retryMessage(place.conversation, message).catch(() => {});
  }

  remove(message: DmMessage): void {
    const place = this.placeToSend();
    place?.repository.removeMessage(place.conversation, message);
  }

  private async begin(repository: DmRepository): Promise<void> {
    const { peerId, name, avatar } = this.#visit;
    // An empty name or picture is left out of the peer, not passed on as a blank.
    const peer = { id: peerId, ...(name && { name }), ...(avatar && { avatar }) };
    this.#repository = repository;
    this.conversation = repository.conversationWith(peer);
    await this.load();
  }

  private recover(): void {
    if (this.latest === "failed") void this.load();
    if (this.older === "failed") void this.loadOlder();
  }

  private placeToSend() {
    // Gives the repository and conversation together, or tells the user the reason and gives
    // undefined. Before the chat begins the reason is that it isn't ready, afterwards that the
    // account has changed. Callers therefore need no message of their own.
    const [repository, { conversation }] = [this.#repository, this];
    if (repository && conversation && !this.isExpired) return { repository, conversation };
    CustomSnackBar.showCenterToast(conversation ? ACCOUNT_CHANGED : notReady().message);
    return undefined;
  }
}
