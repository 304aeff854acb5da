/*
 * Borrows a player from `players` and remembers where its video stopped, so that the next `take`
 * goes on from there.
 */
import { makeAutoObservable, observableRef } from "mobx";
import type { PlayerCore } from "./PlayerCore";
import { players } from "./players";
import { type StopPoint, stopPointOn } from "./StopPoint";

export class PlayerLoan {
  player: PlayerCore | undefined = undefined;
  left: StopPoint | undefined;

  constructor(left?: StopPoint) {
    this.left = left;
    // `take` hands over `end` as a bare function, which would lose `this` without `autoBind`.
    makeAutoObservable(this, { player: observableRef, left: observableRef }, { autoBind: true });
  }

  take(url: string): PlayerCore {
    const player = players.take(url, this.end);
    if (this.left) player.seek(this.left.position);
    this.player = player;
    return player;
  }

  remember(): void {
    if (this.player) this.left = stopPointOn(this.player, this.left);
  }

  goOnFrom(left: StopPoint): void {
    this.left = left;
    this.player?.goOnAt(left.position);
  }

  forget(): void {
    this.left = undefined;
  }

  give(): void {
    if (this.player) players.give(this.player);
    this.player = undefined;
  }

  end(): void {
    // Must come before `give`, which clears the player whose position is read here.
    this.remember();
    this.give();
  }
}
