import { setTimeout as wait } from "node:timers/promises";
import { Refusal } from "./Refusal";

export interface Fault {
  readonly path: string;
  readonly status?: number | undefined;
  readonly delayMs: number;
  times: number;
}

/** Trouble ordered in advance, to see what the app makes of it. */
export class Faults {
  private faults: Fault[] = [];

  add(fault: Fault): void {
    this.faults.push(fault);
  }

  async strike(url: string): Promise<void> {
    const path = url.split("?")[0];
    const fault = this.faults.find((each) => each.path === path);
    if (!fault) return;
    fault.times--;
    this.faults = this.faults.filter(({ times }) => times > 0);

    await wait(fault.delayMs, undefined, { ref: false });
    if (fault.status) throw new Refusal(fault.status, "服务暂时不可用，请稍后再试");
  }
}
