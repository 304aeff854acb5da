import { makeAutoObservable } from "mobx";

/** Ignores work that would begin while other work is still running, such as that of a second tap. */
export class OneAtATime {
  isBusy = false;

  constructor() {
    makeAutoObservable(this);
  }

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
