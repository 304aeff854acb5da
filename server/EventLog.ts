/*
 * Keeps the newest events in a ring of 1000 slots in the store. The count of events so far is
 * stored too, so a new instance goes on at the right slot.
 */
import type { Fields } from "./Fields";
import type { Collection, Store } from "./store";

interface KeptEvent {
  readonly id: string;
  readonly accountId?: string | undefined;
  readonly at: number;
  readonly event: unknown;
}

interface Counter {
  readonly id: string;
  readonly count: number;
}

const KEPT_EVENTS = 1000;
const LONGEST_EVENT = 8000;

export class EventLog {
  private readonly events: Collection<KeptEvent>;
  private readonly counters: Collection<Counter>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
  ) {
    this.events = store.collection("events");
    this.counters = store.collection("counters");
  }

  keep(body: Fields, accountId?: string): void {
    const event = body.json("event_track_params", LONGEST_EVENT);
    if (event === undefined) return;
    this.store.transaction(() => {
      // The count and the slot change in one transaction, so neither can get ahead of the other.
      const count = this.counters.get("events")?.count ?? 0;
      // Event 1001 finds a count of 1000, so it gets the id "0" and replaces the oldest event.
      const id = String(count % KEPT_EVENTS);
      this.events.put({ id, accountId, at: this.clock(), event });
      this.counters.put({ id: "events", count: count + 1 });
    });
  }
}
