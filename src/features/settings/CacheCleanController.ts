import { makeAutoObservable, runInAction } from "mobx";
import { bestEffort } from "../../kernel/bestEffort";
import { OneAtATime } from "../../kernel/OneAtATime";
import { appCache } from "../../media/appCache";
import { PullToRefresh } from "../../ui/PullToRefresh";

export class CacheCleanController {
  size: string | undefined = undefined;
  readonly cleaning = new OneAtATime();
  readonly pull = new PullToRefresh(() => this.measureAnew());

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    bestEffort(this.measure());
  }

  clean(): void {
    void this.cleaning.run(async () => {
      if (await appCache.clearWithNotice()) await this.measure().catch(() => undefined);
    });
  }

  private async measureAnew(): Promise<void> {
    this.size = undefined;
    await this.measure().catch(() => undefined);
  }

  private async measure(): Promise<void> {
    const size = await appCache.sizeText();
    runInAction(() => (this.size = size));
  }
}
