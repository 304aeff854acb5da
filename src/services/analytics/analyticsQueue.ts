import { type AnalyticsEventTrackParams, track } from "../../api/analytics";
import { bestEffort } from "../../kernel/bestEffort";
import { now } from "../../kernel/clock";
import { appLifecycle } from "../../platform/appLifecycle";
import { readSetting } from "../../storage/settings";

const BATCH_MS = 1000;
/** Keeps a batch below the size that a closing page may still send. */
const LONGEST_BATCH = 50;

class AnalyticsQueue {
  private events: AnalyticsEventTrackParams[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    appLifecycle.observe((state) => state !== "resumed" && this.flush());
  }

  add(event: AnalyticsEventTrackParams): void {
    if (!readSetting("privacyAccepted")) return;
    const publicParams = { event_ts: now(), ...event.publicParams };
    this.events.push({ ...event, publicParams });
    if (appLifecycle.state !== "resumed" || this.events.length >= LONGEST_BATCH) this.flush();
    else this.timer ??= setTimeout(() => this.flush(), BATCH_MS);
  }

  private flush(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const events = this.events;
    this.events = [];
    // A failed batch isn't sent again, since the server could count its events twice.
    if (events.length > 0 && readSetting("privacyAccepted")) bestEffort(track(events));
  }
}

export const analyticsQueue = new AnalyticsQueue();
