/*
 * Makes requests to chosen paths fail, wait or lose their answer. `strike` uses up a fault and
 * marks the request if its answer is to be lost, and `loseAnswer` must later get the same request
 * object to cut the connection.
 */
import { setTimeout as wait } from "node:timers/promises";
import type { FastifyRequest } from "fastify";
import { Refusal } from "./Refusal";

export interface Fault {
  readonly path: string;
  readonly status?: number | undefined;
  readonly delayMs: number;
  readonly losesAnswer: boolean;
  times: number;
}

/** Failures and delays set in advance by `/dev/faults`, to try out how the app handles them. */
export class Faults {
  private faults: Fault[] = [];
  readonly #cut = new WeakSet<FastifyRequest>();

  add(fault: Fault): void {
    this.faults.push(fault);
  }

  async strike(request: FastifyRequest): Promise<void> {
    const path = request.url.split("?")[0];
    const fault = this.faults.find((each) => each.path === path);
    if (!fault) return;
    // Counted down before the wait, so that requests arriving meanwhile don't get a fault that is
    // used up.
    fault.times--;
    this.faults = this.faults.filter(({ times }) => times > 0);

    // Marked before the throw below, so that the answer to a refused request can be lost too.
    if (fault.losesAnswer) this.#cut.add(request);
    await wait(fault.delayMs, undefined, { ref: false });
    if (fault.status) throw new Refusal(fault.status, "服务暂时不可用，请稍后再试");
  }

  async loseAnswer(request: FastifyRequest): Promise<void> {
    if (this.#cut.has(request)) request.raw.socket.destroy();
  }
}
