/*
 * Counts uses of a key in memory and refuses those over a limit. A window starts with a key's
 * first use and has a fixed length, so refused tries don't prolong it.
 */
import { Refusal } from "../Refusal";

interface Window {
  uses: number;
  endsAt: number;
}

export class RateLimit {
  private readonly windows = new Map<string, Window>();

  constructor(
    private readonly limit: number,
    private readonly lengthMs: number,
    private readonly refusalText: string,
    private readonly clock: () => number,
  ) {}

  take(key: string): void {
    const window = this.windows.get(key);
    if (!window || window.endsAt <= this.clock()) return this.open(key);
    if (window.uses >= this.limit) throw new Refusal(429, this.refusalText, "too_many_requests");
    window.uses++;
  }

  giveBack(key: string): void {
    const window = this.windows.get(key);
    // Never goes below zero, which would allow extra uses.
    if (window && window.uses > 0) window.uses--;
  }

  forget(isMeant: (key: string) => boolean): void {
    for (const key of this.windows.keys()) if (isMeant(key)) this.windows.delete(key);
  }

  private open(key: string): void {
    const now = this.clock();
    // Clears ended windows of all keys, or the map would keep every key ever used.
    this.forget((other) => this.windows.get(other)!.endsAt <= now);
    this.windows.set(key, { uses: 1, endsAt: now + this.lengthMs });
  }
}
