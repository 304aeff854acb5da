import { makeAutoObservable } from "mobx";

/** For what a tap begins: while that is under way, another tap does nothing. */
export class OneAtATime {
  isBusy = false;

  constructor() {
    makeAutoObservable(this);
  }

  /** Gives what came of the work; nothing when other work was under way. */
  async run<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (this.isBusy) return undefined;
    this.isBusy = true;
    try {
      return await work();
    } finally {
      this.end();
    }
  }

  private end(): void {
    this.isBusy = false;
  }
}
