import { makeAutoObservable, observableRef } from "mobx";
import { Scope } from "../../kernel/Scope";
import { addressOf } from "../../posts/addressOf";
import type { PlayerCore } from "../../player/PlayerCore";
import { players } from "../../player/players";
import { openPost, type PostVisit, type WatchedVideo } from "../../posts/openPost";

/** The video on its post's page: it plays by itself, again and again, and at first without sound. */
export class InlineVideo {
  readonly scope = new Scope();
  player: PlayerCore | undefined = undefined;
  readonly #visit: PostVisit;

  constructor(visit: PostVisit) {
    this.#visit = visit;
    makeAutoObservable(this, { player: observableRef }, { autoBind: true });
  }

  onOpen(): void {
    const { post, resumeAt = 0 } = this.#visit;
    const url = addressOf(post);
    if (!url) return;
    const player = players.take(url, () => this.release());
    player.video.loop = true;
    player.setMuted(true);
    if (resumeAt > 0) player.seek(resumeAt);
    player.play();
    this.player = player;
    this.scope.add(() => this.release());
  }

  private release(): void {
    if (this.player) players.give(this.player);
    this.player = undefined;
  }

  /** Whoever opened the page may go on where it was left. */
  get result(): WatchedVideo | undefined {
    return this.player && { postId: this.#visit.post.id, position: this.player.position };
  }

  /** In seconds. */
  get remaining(): number {
    const { position = 0, duration = 0 } = this.player ?? {};
    return Math.max(0, Math.floor(duration - position));
  }

  toggleSound(): void {
    this.player?.toggleMute();
  }

  /** Another page lies over the video. It doesn't go on by itself afterwards. */
  pause(): void {
    this.player?.pause();
  }

  /** Goes on in the video feed, and comes back with how far it got there. */
  async openFeed(): Promise<void> {
    const { player } = this;
    const { post, isFromCircle = false } = this.#visit;
    const left = await openPost({
      post,
      isFromCircle,
      resumeAt: player?.position ?? 0,
      sequel: { kind: "related" },
    });
    if (left?.postId === post.id && !this.scope.ended) player?.seek(left.position);
  }
}
