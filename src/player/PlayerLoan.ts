import { makeAutoObservable, observableRef } from "mobx";
import type { PlayerCore } from "./PlayerCore";
import { players } from "./players";
import { type StopPoint, stopPointOn } from "./StopPoint";

/** The player that a video has borrowed from `players`. Without one, remembers where the video was left. */
export class PlayerLoan {
  player: PlayerCore | undefined = undefined;
  left: StopPoint | undefined;

  constructor(left?: StopPoint) {
    this.left = left;
    makeAutoObservable(this, { player: observableRef, left: observableRef }, { autoBind: true });
  }

  /** Borrows a player, and continues the video where it was left. */
  take(url: string): PlayerCore {
    const player = players.take(url, this.end);
    if (this.left) player.seek(this.left.position);
    this.player = player;
    return player;
  }

  /** Remembers the current position and picture, for when the person comes back to the video. */
  remember(): void {
    if (this.player) this.left = stopPointOn(this.player, this.left);
  }

  /** Continues where another page has left the same video. */
  goOnFrom(left: StopPoint): void {
    this.left = left;
    this.player?.goOnAt(left.position);
  }

  /** Lets the video begin at its start when the person comes back to it. */
  forget(): void {
    this.left = undefined;
  }

  /** Returns the player, for use by other videos. */
  give(): void {
    if (this.player) players.give(this.player);
    this.player = undefined;
  }

  /** Returns the player, and remembers the last picture to show in its place. */
  end(): void {
    this.remember();
    this.give();
  }
}
