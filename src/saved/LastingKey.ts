import { bestEffort } from "../kernel/bestEffort";
import { OneAtATime } from "../kernel/OneAtATime";
import { session } from "../api/Session";
import { OwnedList } from "./OwnedList";

interface Unanswered {
  /** What the request is for. */
  readonly place: string;
  readonly key: string;
}

const unanswered = new OwnedList<Unanswered>(
  "unanswered_payments",
  ({ source }) => source as unknown as Unanswered,
);

/** Like `RequestKey`, but each person has their own key, and it outlasts a reload and a sign-out. */
export class LastingKey {
  readonly use = new OneAtATime();
  readonly #place: string;
  #owner: string | undefined;

  constructor(place: string) {
    this.#place = place;
  }

  for(): string {
    this.#owner = session.currentUser?.id;
    const known = unanswered.read().find(({ place }) => place === this.#place);
    if (known) return known.key;
    const fresh = { place: this.#place, key: crypto.randomUUID() };
    bestEffort(unanswered.change((all) => [...all, fresh]));
    return fresh.key;
  }

  renew(): void {
    const others = (all: Unanswered[]) => all.filter(({ place }) => place !== this.#place);
    bestEffort(unanswered.change(others, this.#owner));
  }
}
