import { makeAutoObservable, observableRef, reaction } from "mobx";
import { session } from "../api/Session";
import { DmRepository } from "./DmRepository";

/** Holds the direct messages of the signed-in person. */
class Repositories {
  /**
   * Replaced when another person signs in. Pages that were opened before keep the former one, which is
   * closed.
   */
  current: DmRepository | undefined = undefined;

  constructor() {
    makeAutoObservable(this, { current: observableRef });
    reaction(
      () => session.ownerId,
      (accountId) => this.follow(accountId),
      { fireImmediately: true },
    );
  }

  private follow(accountId: string | undefined): void {
    this.current?.close();
    this.current = accountId ? new DmRepository(accountId) : undefined;
  }
}

export const DmRepositories = new Repositories();
