/*
 * Holds what one video in the feed needs: the post with its marks, a player on loan, and a comment
 * thread made on first use. The player is taken in prepare, which activate also calls before it
 * starts playback; deactivate pauses it, then gives it back or rewinds it. The getters read
 * through to the loan and the shown post, so views that observe them follow changes there. Ending
 * the scope ends the shown post and the thread and settles the loan.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { Scope } from "../../kernel/Scope";
import { addressOf } from "../../posts/addressOf";
import type { PlayerCore } from "../../player/PlayerCore";
import { PlayerLoan } from "../../player/PlayerLoan";
import { videoShapes } from "../../player/videoShapes";
import type { StopPoint } from "../../player/StopPoint";
import { CommentThreadController } from "../../posts/comments/CommentThreadController";
import { PostCommentThreadRepository } from "../../posts/comments/PostCommentThreadRepository";
import { SOURCE, type Source } from "../../posts/marks/interactions";
import type { CommentsVisit } from "../../posts/openPost";
import { isPublished, type Post } from "../../posts/Post";
import { getPostById } from "../../posts/calls/postById";
import { PostOnShow } from "../../posts/PostOnShow";

/** After this time, a video that was swiped away is out of sight and can be rewound. */
const REWIND_MS = 400;

export interface VideoSurroundings {
  readonly source: Source;
  readonly onGone: () => void;
  readonly left?: StopPoint | undefined;
  readonly comments?: CommentsVisit | undefined;
}

export class VideoItemController {
  readonly scope = new Scope();
  readonly shown: PostOnShow;
  pausedByUser = false;
  thread: CommentThreadController | undefined = undefined;
  readonly #surroundings: VideoSurroundings;
  readonly #loan: PlayerLoan;
  #isOnShow = false;

  constructor(post: Post, surroundings: VideoSurroundings) {
    this.#surroundings = surroundings;
    this.shown = new PostOnShow(post, { ...surroundings, favoriteSource: SOURCE.elsewhere });
    this.shown.follow();
    this.#loan = new PlayerLoan(surroundings.left);
    this.scope.add(() => this.shown.scope.end());
    this.scope.add(() => this.thread?.scope.end());
    this.scope.add(() => (this.#isOnShow ? this.#loan.end() : this.#loan.give()));
    // Methods are bound, so a view can pass item.togglePlay as a bare callback. The thread is
    // tracked only by reference: views notice when it is set, while its contents are its own
    // concern.
    makeAutoObservable(this, { shown: false, thread: observableRef }, { autoBind: true });
  }

  get isPrivate(): boolean {
    return !isPublished(this.post);
  }

  get post(): Post {
    return this.shown.post;
  }

  get player(): PlayerCore | undefined {
    return this.#loan.player;
  }

  get left(): StopPoint | undefined {
    return this.#loan.left;
  }

  get isPaused(): boolean {
    // A headset may have started the video again since.
    if (this.player?.isWanted) return false;
    return this.pausedByUser || (this.player?.wasStopped ?? false);
  }

  /** The video's width divided by its height, or 0 while that is unknown. */
  get aspect(): number {
    // Both an absent player and an aspect of 0 fall through to the shape stored for this address.
    return this.player?.aspect || (videoShapes.get(addressOf(this.post)) ?? 0);
  }

  openThread(): CommentThreadController {
    if (this.thread) return this.thread;
    const { source, comments } = this.#surroundings;
    const repository = new PostCommentThreadRepository(this.post, () => source);
    this.thread = new CommentThreadController(repository, comments);
    this.thread.onOpen();
    return this.thread;
  }

  prepare(): PlayerCore {
    // A failed player is reloaded and kept, so coming back to the video acts as a retry.
    if (this.player?.state === "failed") this.player.reload();
    if (this.player) return this.player;
    const { id } = this.post;
    const player = this.#loan.take(addressOf(this.post));
    // Fetches the post again by its id when the player asks for a new address.
    player.renew = async () => addressOf(await getPostById(id));
    return player;
  }

  activate(): void {
    this.#isOnShow = true;
    const player = this.prepare();
    if (!this.pausedByUser) player.play();
  }

  deactivate(): void {
    // Without this guard, a call for a video that was not on show would clear pausedByUser and
    // drop what the loan remembers.
    if (!this.#isOnShow) return;
    this.#isOnShow = false;
    this.pausedByUser = false;
    this.#loan.forget();
    const { player } = this;
    player?.pause();
    // Releases a video that hasn't loaded enough, since it would take bandwidth from the one on show.
    if (!player?.hasEnough) this.release();
    else this.scope.after(REWIND_MS, () => this.#isOnShow || this.player?.seek(0));
  }

  /**
   * The flag is read back from the player after the toggle, so a later activate respects the
   * user's last choice.
   */
  togglePlay(): void {
    const { player } = this;
    if (!player) return;
    player.togglePlay();
    this.pausedByUser = !player.isWanted;
  }

  /**
   * Unlike deactivate, this leaves pausedByUser and the on-show flag as they are, and has the loan
   * remember instead of forget.
   */
  cover(): void {
    this.player?.pause();
    this.#loan.remember();
  }

  release(): void {
    this.#loan.give();
  }
}
