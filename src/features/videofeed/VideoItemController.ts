import { makeAutoObservable, observableRef } from "mobx";
import { Scope } from "../../kernel/Scope";
import { addressOf } from "../../posts/addressOf";
import type { PlayerCore } from "../../player/PlayerCore";
import { PlayerLoan } from "../../player/PlayerLoan";
import type { StopPoint } from "../../player/StopPoint";
import { CommentThreadController } from "../../posts/comments/CommentThreadController";
import { PostCommentThreadRepository } from "../../posts/comments/PostCommentThreadRepository";
import { SOURCE, type Source } from "../../posts/marks/interactions";
import type { CommentsVisit } from "../../posts/openPost";
import { isPublished, type Post } from "../../posts/Post";
import { getPostById } from "../../posts/calls/postById";
import { PostOnShow } from "../../posts/PostOnShow";

/** By then a video that was swiped away is out of sight. */
const REWIND_MS = 400;

export interface VideoSurroundings {
  readonly source: Source;
  readonly onGone: () => void;
  readonly left?: StopPoint | undefined;
  readonly comments?: CommentsVisit | undefined;
}

/** One video of the feed, from when it comes near until it is far again. */
export class VideoItemController {
  readonly scope = new Scope();
  /** The post, and what the person does to it. */
  readonly shown: PostOnShow;
  /** The person paused it: then it stays so until they say otherwise. */
  pausedByUser = false;
  /** The comments, from when they are first wanted. */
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
    makeAutoObservable(this, { shown: false, thread: observableRef }, { autoBind: true });
  }

  get isPrivate(): boolean {
    return !isPublished(this.post);
  }

  get post(): Post {
    return this.shown.post;
  }

  /** Missing while the video is only a picture. */
  get player(): PlayerCore | undefined {
    return this.#loan.player;
  }

  /** Where the person left it for another page. */
  get left(): StopPoint | undefined {
    return this.#loan.left;
  }

  /** Whether it stands still until somebody plays it. */
  get isPaused(): boolean {
    return this.pausedByUser || (this.player?.wasStopped ?? false);
  }

  /** Width over height; 0 until it is known. */
  get aspect(): number {
    const { width = 0, height = 1 } = this.left?.picture ?? {};
    return this.player?.aspect || width / height;
  }

  /** Begins loading the comments, once. */
  openThread(): CommentThreadController {
    if (this.thread) return this.thread;
    const { source, comments } = this.#surroundings;
    const repository = new PostCommentThreadRepository(this.post, () => source);
    this.thread = new CommentThreadController(repository, comments);
    this.thread.onOpen();
    return this.thread;
  }

  /** Gets the video ready, still at its beginning. What failed ahead of time gets another chance. */
  prepare(): PlayerCore {
    if (this.player?.state === "failed") this.player.reload();
    if (this.player) return this.player;
    const { id } = this.post;
    const player = this.#loan.take(addressOf(this.post));
    player.renew = async () => addressOf(await getPostById(id));
    return player;
  }

  /** The video is the one to look at. */
  activate(): void {
    this.#isOnShow = true;
    const player = this.prepare();
    if (!this.pausedByUser) player.play();
  }

  /** Another video took its place. Whoever comes back finds it playing from its beginning. */
  deactivate(): void {
    if (!this.#isOnShow) return;
    this.#isOnShow = false;
    this.pausedByUser = false;
    this.#loan.forget();
    const { player } = this;
    player?.pause();
    // What isn't there yet would take the line from the video on show.
    if (!player?.hasEnough) this.release();
    else this.scope.after(REWIND_MS, () => this.#isOnShow || this.player?.seek(0));
  }

  togglePlay(): void {
    const { player } = this;
    if (!player) return;
    player.togglePlay();
    this.pausedByUser = !player.isWanted;
  }

  /** Another page comes to lie over it. */
  cover(): void {
    this.player?.pause();
    this.#loan.remember();
  }

  /** Gives its player to the next video. */
  release(): void {
    this.#loan.give();
  }
}
