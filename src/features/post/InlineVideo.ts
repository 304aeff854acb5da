/*
 * Plays a post's video inside the page on a player that is borrowed through a loan and may be
 * taken away. Opening starts playback and the watch record; covering pauses, ends the record and
 * remembers the position. Uncovering, or coming back from the feed, goes on from what the loan
 * holds.
 */
import { makeAutoObservable } from "mobx";
import { Scope } from "../../kernel/Scope";
import type { PlayerCore } from "../../player/PlayerCore";
import { PlayerLoan } from "../../player/PlayerLoan";
import { addressOf } from "../../posts/addressOf";
import { getPostById } from "../../posts/calls/postById";
import { type LeftVideo, openPost, type PostVisit } from "../../posts/openPost";
import type { Post } from "../../posts/Post";
import { WatchProgress } from "../../posts/WatchProgress";

export class InlineVideo {
  readonly scope = new Scope();
  readonly #post: Post;
  readonly #loan: PlayerLoan;
  #look: WatchProgress | undefined;

  constructor({ post, left }: PostVisit) {
    this.#post = post;
    this.#loan = new PlayerLoan(left);
    // MobX does not see `#` fields, so changes of the player reach observers only through what the
    // loan itself makes observable. `autoBind` lets the view pass these methods as bare callbacks.
    makeAutoObservable(this, {}, { autoBind: true });
  }

  onOpen(): void {
    this.scope.add(this.#loan.end);
    this.prepare()?.play();
    // The player is passed as a function because `prepare` may replace it later.
    this.#look = new WatchProgress(this.#post.id, () => this.player);
    this.scope.add(() => this.#look?.end());
  }

  get player(): PlayerCore | undefined {
    return this.#loan.player;
  }

  get still(): HTMLCanvasElement | undefined {
    return this.#loan.left?.picture;
  }

  /** Tells the page that opened the post where the video stopped, so that it can play on from there. */
  get result(): LeftVideo | undefined {
    const { left } = this.#loan;
    return left && { postId: this.#post.id, ...left };
  }

  /** In seconds. */
  get remaining(): number {
    // With no player both default to 0, giving 0. A position of 3.2 in 12.5 gives 9.
    const { position = 0, duration = 0 } = this.player ?? {};
    return Math.max(0, Math.floor(duration - position));
  }

  toggleSound(): void {
    this.player?.toggleMute();
  }

  cover(): void {
    this.player?.pause();
    this.#look?.end();
    this.#loan.remember();
  }

  /** Gets a new player if another video has taken the old one. */
  uncover(): void {
    this.prepare();
  }

  async openFeed(): Promise<void> {
    // Covering comes first, since `left` is read from the loan just below.
    this.cover();
    const left = await openPost({
      post: this.#post,
      isFromCircle: true,
      left: this.#loan.left,
      sequel: { kind: "related" },
    });
    // The feed may end on another post, or this page may have closed meanwhile; its position is
    // then ignored.
    if (left?.postId === this.#post.id && !this.scope.ended) this.#loan.goOnFrom(left);
  }

  private prepare(): PlayerCore | undefined {
    // A player still on loan comes back untouched, so its sound setting survives. Only a newly
    // taken one is muted and looped.
    if (this.player) return this.player;
    const player = this.#loan.take(addressOf(this.#post));
    player.renew = async () => addressOf(await getPostById(this.#post.id));
    player.video.loop = true;
    player.setMuted(true);
    return player;
  }
}
