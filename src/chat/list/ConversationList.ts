/*
 * Loads the conversations for a page and tells it whether that worked. The conversations
 * themselves stay in the repository.
 */
import { makeAutoObservable, observableRef, when } from "mobx";
import { liveSocket } from "../../services/LiveSocket";
import type { DmRepository } from "../DmRepository";

const SOCKET_WITHIN_MS = 3000;

export class ConversationList {
  state: "loading" | "ready" | "failed" = "loading";
  /** Why the last attempt failed. It stays while another attempt is under way. */
  error: unknown = undefined;
  readonly repository: DmRepository;

  constructor(repository: DmRepository) {
    this.repository = repository;
    makeAutoObservable(this, { error: observableRef, repository: false });
  }

  onOpen(): void {
    void this.load();
  }

  async load(): Promise<void> {
    // A list that was ready stays ready while it loads again.
    if (this.state === "failed") this.state = "loading";
    try {
      // Gives the socket up to 3 seconds to connect, then loads in any case.
      await when(() => liveSocket.isConnected, { timeout: SOCKET_WITHIN_MS }).catch(() => {});
      await this.repository.loadConversations();
      this.finish("ready");
    } catch (error) {
      this.finish("failed", error);
    }
  }

  /**
   * A method of its own, because MobX doesn't count code after an `await` as part of the action.
   */
  private finish(state: "ready" | "failed", error?: unknown): void {
    this.error = error;
    this.state = state;
  }
}
