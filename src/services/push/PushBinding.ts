import { initHome } from "../../api/push";
import { isFresh, now } from "../../kernel/clock";
import { Scope } from "../../kernel/Scope";
import { followPerson } from "../followPerson";
import { deletePushTokens, registerForPushes } from "./registerForPushes";

const FRESH_MS = 300_000;
/** The waits after failures; the last one repeats. */
const RETRIES_MS = [5000, 15_000, 30_000, 60_000, 120_000, 300_000];

/**
 * Keeps the server's knowledge of whom this device's pushes are for. After a logout they are for nobody.
 */
export class PushBinding {
  /** The report under way, with its retries. A newer one takes its place. */
  private attempt = new Scope();
  private lastRequest: Promise<unknown> = Promise.resolve();
  private boundAt = -Infinity;

  start(scope: Scope): void {
    followPerson(scope, { changed: () => this.bind(), returned: () => this.refresh() });
    scope.add(() => this.attempt.end());
  }

  /** The server may have forgotten what it heard long ago. */
  private refresh(): void {
    if (!isFresh(this.boundAt, FRESH_MS)) this.bind();
  }

  /** For a person who refuses: from here on the device has no address for pushes. */
  async revoke(): Promise<void> {
    this.attempt.end();
    await deletePushTokens();
  }

  private bind(): void {
    this.attempt.end();
    this.attempt = new Scope();
    void this.report(this.attempt);
  }

  private async report(attempt: Scope, failures = 0): Promise<void> {
    try {
      const ids = await registerForPushes();
      // One after the other: a late report for the former account would bind the device to it again.
      await this.lastRequest;
      if (attempt.ended) return;
      const request = initHome(ids);
      this.lastRequest = request.catch(() => {});
      await request;
      this.boundAt = now();
    } catch {
      const wait = RETRIES_MS[failures] ?? RETRIES_MS.at(-1)!;
      attempt.after(wait, () => void this.report(attempt, failures + 1));
    }
  }
}

export const pushBinding = new PushBinding();
