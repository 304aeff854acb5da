import { makeAutoObservable, observableRef } from "mobx";
import type { DmRepository } from "../DmRepository";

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
    this.state = "loading";
    try {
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
