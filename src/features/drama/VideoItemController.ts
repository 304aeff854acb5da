import { makeAutoObservable, observableRef } from "mobx";
import { OssUrlHelper } from "../../media/OssUrlHelper";
import type { PlayerCore } from "../../player/PlayerCore";
import { players } from "../../player/players";
import { playbackUrl, type Post } from "../../posts/Post";

/** One video of the feed, from when it comes near until it is far again. */
export class VideoItemController {
  /** Missing while the video is only a cover. */
  player: PlayerCore | undefined = undefined;
  /** The person paused it: then it stays so until they say otherwise. */
  pausedByUser = false;

  constructor(public post: Post) {
    makeAutoObservable(this, { post: observableRef, player: observableRef }, { autoBind: true });
  }

  /** Gets the video ready, still at its beginning. */
  prepare(): PlayerCore {
    if (this.player) return this.player;
    const player = players.take();
    player.open(OssUrlHelper.smartOptimizeVideoUrl(playbackUrl(this.post)));
    this.player = player;
    return player;
  }

  /** The video is the one to look at. */
  activate(): void {
    const player = this.prepare();
    if (!this.pausedByUser) player.play();
  }

  /** Another video took its place. Whoever comes back finds it playing from its beginning. */
  deactivate(): void {
    this.pausedByUser = false;
    this.player?.pause();
    this.player?.seek(0);
  }

  togglePlay(): void {
    const { player } = this;
    if (!player) return;
    player.togglePlay();
    this.pausedByUser = player.state === "paused";
  }

  /** Gives its player to the next video. */
  release(): void {
    if (this.player) players.give(this.player);
    this.player = undefined;
  }
}
