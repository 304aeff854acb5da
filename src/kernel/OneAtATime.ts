import { makeAutoObservable } from "mobx";

/** Runs the work that a tap begins, and ignores further taps until that work is done. */
export class OneAtATime {
  isBusy = false;

  constructor() {
    makeAutoObservable(this);
  }

  /** Gives the result of `work`, or undefined if other work was still running. */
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
