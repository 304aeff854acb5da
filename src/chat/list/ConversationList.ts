import { makeAutoObservable } from "mobx";
import type { DmRepository } from "../DmRepository";

/** Fetches somebody's conversations for a view that shows them. What is there already stays meanwhile. */
export class ConversationList {
  state: "loading" | "ready" | "failed" = "loading";
  readonly repository: DmRepository;

  constructor(repository: DmRepository) {
    this.repository = repository;
    makeAutoObservable(this, { repository: false });
  }

  onOpen(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.state = "loading";
    try {
      await this.repository.loadConversations();
      this.finish("ready");
    } catch {
      this.finish("failed");
    }
  }

  private finish(state: "ready" | "failed"): void {
    this.state = state;
  }
}
