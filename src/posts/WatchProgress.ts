/*
 * Follows a player with an autorun and, at the `end`, reports once how far the person got. The
 * last known values are kept here, so the report works after the player is gone.
 */
import { autorun } from "mobx";
import { session } from "../api/Session";
import { bestEffort } from "../kernel/bestEffort";
import { Scope } from "../kernel/Scope";
import type { PlayerCore } from "../player/PlayerCore";
import { recordViewStatus } from "./calls/viewRecords";

export class WatchProgress {
  readonly #scope = new Scope();
  readonly #viewerId = session.currentUser?.id;
  /** The furthest position that the person has reached, in seconds. */
  #furthest = 0;
  #duration = 0;

  constructor(
    private readonly postId: string,
    private readonly player: () => Pick<PlayerCore, "position" | "duration"> | undefined,
  ) {
    this.#scope.add(autorun(() => this.follow()));
  }

  get durationMs(): number {
    return Math.round(this.#duration * 1000);
  }

  end(): void {
    if (this.#scope.ended) return;
    this.#scope.end();
    // Skipped if somebody else has signed in since, or the view would be recorded for the wrong
    // person.
    if (this.#viewerId !== session.currentUser?.id) return;
    const furthestMs = Math.round(this.#furthest * 1000);
    bestEffort(recordViewStatus(this.postId, furthestMs, this.durationMs));
  }

  private follow(): void {
    const { position = 0, duration = 0 } = this.player() ?? {};
    // Seeking back changes nothing: after 12 and then 5 the value stays 12, sent as 12000.
    this.#furthest = Math.max(this.#furthest, position);
    this.#duration = duration || this.#duration;
  }
}
