import { makeAutoObservable, observableRef } from "mobx";
import type { DmRepository } from "./DmRepository";

/** Gives the direct messages of whoever is signed in. */
class Repositories {
  /** A page that was opened for one account keeps what it was given, and stops when another takes over. */
  current: DmRepository | undefined = undefined;

  constructor() {
    makeAutoObservable(this, { current: observableRef });
  }
}

export const DmRepositories = new Repositories();
