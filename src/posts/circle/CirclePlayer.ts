import { makeAutoObservable, observableRef } from "mobx";
import { PlayerCore } from "../../player/PlayerCore";
import { type StopPoint, stopPointOn } from "../../player/StopPoint";
import { addressOf } from "../addressOf";
import type { LeftVideo } from "../openPost";
import type { Post } from "../Post";
import { getPostById } from "../calls/postById";
import { VideoLook } from "../VideoLook";

/** Cards farther away show their covers again, and begin anew. */
const MOST_LEFT = 4;

/**
 * The one player of the circle. It goes to the card whose turn it is, and leaves on the former one the
 * picture at which it stopped: there it goes on when it comes back.
 */
export class CirclePlayer {
  readonly core = new PlayerCore();
  /** Whose video it holds. */
  post: Post | undefined = undefined;
  /** Whose cards it plays in; all that counts is which list it is. */
  private list: object | undefined = undefined;
  /** By post, where videos stopped. */
  left: ReadonlyMap<string, StopPoint> = new Map();
  #isOnShow = false;
  #look: VideoLook | undefined;

  constructor(
    /** Otherwise a video plays only after it was watched on another page, until it is out of sight. */
    readonly startsAlone = true,
  ) {
    this.core.video.loop = true;
    makeAutoObservable<this, "list">(this, {
      core: false,
      startsAlone: false,
      post: observableRef,
      list: observableRef,
      left: observableRef,
    });
  }

  /** Plays the post's video where it was left. Without one, nothing plays. */
  show(post: Post | undefined): void {
    if (!post) return this.startsAlone ? this.core.pause() : this.stop();
    if (post.id !== this.post?.id) this.turnTo(post);
    if (this.#isOnShow) this.play(post);
  }

  /** The list's cards come into sight. Gives what ends that. */
  enter(list: object): () => void {
    this.#isOnShow = true;
    // Goes on only in the list where it played before. Another one chooses its own video, if it has any.
    if (this.post && list === this.list) this.play(this.post);
    this.list = list;
    return () => {
      this.#isOnShow = false;
      this.stop();
    };
  }

  /** Another page has shown a video. */
  goOnFrom({ postId, ...left }: LeftVideo): void {
    this.keep(postId, left);
    if (postId === this.post?.id) this.core.goOnAt(left.position);
  }

  /** Where a video was left, for a page that goes on with it. */
  stopPointOf(postId: string): StopPoint | undefined {
    if (postId === this.post?.id) this.stop();
    return this.left.get(postId);
  }

  /** Whether it is in the post's card. Another list may have a card of the same post. */
  isIn(list: object, { id }: Post): boolean {
    return list === this.list && id === this.post?.id;
  }

  /** Holds for this video: the next one starts muted. */
  toggleMute(): void {
    this.core.toggleMute();
  }

  /** Lets go of everything that was watched. */
  clear(): void {
    this.endLook();
    this.core.close();
    this.post = undefined;
    this.left = new Map();
  }

  private play({ id }: Post): void {
    this.core.play();
    this.#look ??= new VideoLook(id, () => this.core);
  }

  private endLook(): void {
    this.#look?.end();
    this.#look = undefined;
  }

  private turnTo(post: Post): void {
    const { core } = this;
    this.endLook();
    this.remember();
    const { position = 0 } = this.left.get(post.id) ?? {};
    this.post = post;
    core.setMuted(true);
    const address = addressOf(post);
    if (!address) return core.close();
    core.open(address);
    core.renew = async () => addressOf(await getPostById(post.id));
    core.seek(position);
  }

  /** Its last picture stays below it: out of sight, a video needs a moment to show again. */
  private stop(): void {
    this.core.pause();
    this.endLook();
    this.remember();
    if (!this.startsAlone) this.post = undefined;
  }

  private remember(): void {
    const { post, core } = this;
    if (!post || !core.hasMoved) return;
    const left = stopPointOn(core, this.left.get(post.id));
    if (left) this.keep(post.id, left);
  }

  private keep(postId: string, left: StopPoint): void {
    const others = [...this.left].filter(([id]) => id !== postId);
    this.left = new Map([...others, [postId, left] as const].slice(-MOST_LEFT));
  }
}
