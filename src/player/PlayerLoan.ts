import { makeAutoObservable, observableRef } from "mobx";
import type { PlayerCore } from "./PlayerCore";
import { players } from "./players";
import { type StopPoint, stopPointOn } from "./StopPoint";

/** A video's player, for as long as the video has one, and what was seen last of it for all other times. */
export class PlayerLoan {
  player: PlayerCore | undefined = undefined;
  left: StopPoint | undefined;

  constructor(left?: StopPoint) {
    this.left = left;
    makeAutoObservable(this, { player: observableRef, left: observableRef }, { autoBind: true });
  }

  /** Gets the video a player, where it was left. */
  take(url: string): PlayerCore {
    const player = players.take(url, this.end);
    if (this.left) player.seek(this.left.position);
    this.player = player;
    return player;
  }

  /** The person turns away from the video, and is to find it as it is now. */
  remember(): void {
    if (this.player) this.left = stopPointOn(this.player, this.left);
  }

  /** Another page has shown the video since. */
  goOnFrom(left: StopPoint): void {
    this.left = left;
    this.player?.goOnAt(left.position);
  }

  /** The video is to begin anew when somebody comes back to it. */
  forget(): void {
    this.left = undefined;
  }

  /** Gives the player to other videos. */
  give(): void {
    if (this.player) players.give(this.player);
    this.player = undefined;
  }

  /** Leaves the last picture in the player's place. */
  end(): void {
    this.remember();
    this.give();
  }
}
