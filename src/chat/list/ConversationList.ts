import { makeAutoObservable, observableRef, when } from "mobx";
import { liveSocket } from "../../services/LiveSocket";
import type { DmRepository } from "../DmRepository";

/** After a start the socket comes a little later than the first page. */
const SOCKET_WITHIN_MS = 3000;

/** Fetches somebody's conversations for a view that shows them. What is there already stays meanwhile. */
export class ConversationList {
  state: "loading" | "ready" | "failed" = "loading";
  /** Why they could not be fetched; stays while another attempt is under way. */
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
    if (this.state === "failed") this.state = "loading";
    try {
      // What comes after the answer is heard then, and need not be asked for.
      await when(() => liveSocket.isConnected, { timeout: SOCKET_WITHIN_MS }).catch(() => {});
      await this.repository.loadConversations();
      this.finish("ready");
    } catch (error) {
      this.finish("failed", error);
    }
  }

  private finish(state: "ready" | "failed", error?: unknown): void {
    this.error = error;
    this.state = state;
  }
}
