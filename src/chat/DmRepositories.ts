/*
 * Keeps a `DmRepository` for the account that owns the session. When the owner changes, the former
 * repository is closed before the next is made, and without an owner there is none.
 */
import { makeAutoObservable, observableRef, reaction } from "mobx";
import { session } from "../api/Session";
import { DmRepository } from "./DmRepository";

class Repositories {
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
