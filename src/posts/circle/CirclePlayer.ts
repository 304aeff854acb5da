import { makeAutoObservable, observableRef } from "mobx";
import { PlayerCore } from "../../player/PlayerCore";
import { type StopPoint, stopPointOn } from "../../player/StopPoint";
import { addressOf } from "../addressOf";
import type { LeftVideo } from "../openPost";
import type { Post } from "../Post";
import { getPostById } from "../calls/postById";
import { WatchProgress } from "../WatchProgress";

/** The number of videos whose stop points are remembered. */
const MOST_LEFT = 4;

export class CirclePlayer {
  readonly core = new PlayerCore();
  post: Post | undefined = undefined;
  private list: object | undefined = undefined;
  /** Where videos were stopped, by post id. */
  left: ReadonlyMap<string, StopPoint> = new Map();
  #isOnShow = false;
  #progress: WatchProgress | undefined;

  constructor(
    /**
     * Whether videos start by themselves. If not, only a video that was watched on another page goes on here.
     */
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

  show(post: Post | undefined): void {
    if (!post) return this.startsAlone ? this.core.pause() : this.stop();
    if (post.id !== this.post?.id) this.turnTo(post);
    if (this.#isOnShow) this.play(post);
  }

  /** To be called when the list's cards become visible. Returns a function to call when they are hidden. */
  enter(list: object): () => void {
    this.#isOnShow = true;
    if (this.post && list === this.list) this.play(this.post);
    this.list = list;
    return () => {
      this.#isOnShow = false;
      this.stop();
    };
  }

  goOnFrom({ postId, ...left }: LeftVideo): void {
    this.keep(postId, left);
    if (postId === this.post?.id) this.core.goOnAt(left.position);
  }

  /** Stops the video if it is playing here. */
  stopPointOf(postId: string): StopPoint | undefined {
    if (postId === this.post?.id) this.stop();
    return this.left.get(postId);
  }

  /** Another list may have a card of the same post. */
  isIn(list: object, { id }: Post): boolean {
    return list === this.list && id === this.post?.id;
  }

  /** Lets the list choose a video anew. */
  leave(): void {
    this.stop();
    this.post = undefined;
  }

  /** The next video starts muted again. */
  toggleMute(): void {
    this.core.toggleMute();
  }

  clear(): void {
    this.endProgress();
    this.core.close();
    this.post = undefined;
    this.left = new Map();
  }

  private play({ id }: Post): void {
    this.core.play();
    this.#progress ??= new WatchProgress(id, () => this.core);
  }

  private endProgress(): void {
    this.#progress?.end();
    this.#progress = undefined;
  }

  private turnTo(post: Post): void {
    const { core } = this;
    this.endProgress();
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

  private stop(): void {
    this.core.pause();
    this.endProgress();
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
