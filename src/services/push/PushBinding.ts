import { fetchGetuiConfig, initHome, type PushIds } from "../../api/push";
import { isFresh, now } from "../../kernel/clock";
import { Scope } from "../../kernel/Scope";
import { MethodChannel } from "../../platform/MethodChannel";
import { PHONE_MAKERS, type PhoneMaker } from "../../platform/pushChannels";
import { followPerson } from "../followPerson";

const FRESH_MS = 300_000;
/** The waits after failed reports. The last one repeats. */
const RETRIES_MS = [5000, 15_000, 30_000, 60_000, 120_000, 300_000];

/** Tells the server to whom this device's pushes go. After a logout they go to nobody. */
export class PushBinding {
  /** The current report with its retries. A newer report ends it. */
  private attempt = new Scope();
  private lastRequest: Promise<unknown> = Promise.resolve();
  private boundAt = -Infinity;

  start(scope: Scope): void {
    followPerson(scope, { changed: () => this.bind(), returned: () => this.refresh() });
    scope.add(() => this.attempt.end());
  }

  private refresh(): void {
    if (!isFresh(this.boundAt, FRESH_MS)) this.bind();
  }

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
      // If the former report arrived later, pushes would go to the former account.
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

const channelOf = (service: PhoneMaker | "getui") => new MethodChannel(`nimbo/${service}_push`);

/** Returns the device's address at its maker's push service, or at the common one. */
async function registerForPushes(): Promise<PushIds> {
  for (const maker of PHONE_MAKERS) {
    const channel = channelOf(maker);
    if (!(await channel.invoke<boolean>("isSupported"))) continue;
    return { vendorToken: { vendor: maker, token: await channel.invoke<string>("getToken") } };
  }
  // Loads the credentials each time, so that they are never stored on the device.
  const credentials = await fetchGetuiConfig();
  return { geTuiCid: await channelOf("getui").invoke<string>("getToken", credentials) };
}

async function deletePushTokens(): Promise<void> {
  const services = [...PHONE_MAKERS, "getui"] as const;
  await Promise.allSettled(services.map((service) => channelOf(service).invoke("deleteToken")));
}

export const pushBinding = new PushBinding();
