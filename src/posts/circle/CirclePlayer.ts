import { makeAutoObservable, observableRef } from "mobx";
import { PlayerCore } from "../../player/PlayerCore";
import { addressOf } from "../addressOf";
import type { WatchedVideo } from "../openPost";
import type { Post } from "../Post";
import type { CircleList } from "./CircleList";
import { getPostById } from "../calls/postById";

/** Cards farther away show their covers again. */
const MOST_STILLS = 4;

/**
 * The one player of the circle. It goes to the card whose turn it is, and leaves on the former one the
 * picture at which it stopped: there it goes on when it comes back.
 */
export class CirclePlayer {
  readonly core = new PlayerCore();
  /** Whose video it holds. */
  post: Post | undefined = undefined;
  /** Whose cards it plays in. */
  private list: CircleList | undefined = undefined;
  /** By post, the pictures at which videos stopped. */
  stills: ReadonlyMap<string, HTMLCanvasElement> = new Map();
  /** By post, where the videos stopped that played before, in seconds. */
  readonly #positions = new Map<string, number>();
  #isOnShow = false;

  constructor() {
    this.core.video.loop = true;
    this.core.setMuted(true);
    makeAutoObservable<this, "list">(this, {
      core: false,
      post: observableRef,
      list: observableRef,
      stills: observableRef,
    });
  }

  /** Plays the post's video where it was left. Without one, nothing plays. */
  show(post: Post | undefined): void {
    if (!post) return this.core.pause();
    if (post.id !== this.post?.id) this.turnTo(post);
    if (this.#isOnShow) this.core.play();
  }

  /** The list's cards come into sight. Gives what ends that. */
  enter(list: CircleList): () => void {
    this.#isOnShow = true;
    // Another list may have nothing to play.
    if (list === this.list) this.core.play();
    this.list = list;
    return () => {
      this.#isOnShow = false;
      this.core.pause();
    };
  }

  /** Another page has shown a video, as far as `position`. */
  goOnFrom({ postId, position }: WatchedVideo): void {
    if (postId === this.post?.id) this.core.seek(position);
    else this.#positions.set(postId, position);
  }

  /** Where a video is to go on, in seconds. */
  positionOf(postId: string): number {
    return postId === this.post?.id ? this.core.position : (this.#positions.get(postId) ?? 0);
  }

  /** Whether it is in the post's card. Another list may have a card of the same post. */
  isIn(list: CircleList, { id }: Post): boolean {
    return list === this.list && id === this.post?.id;
  }

  /** Holds for all videos, until the person changes it. */
  toggleMute(): void {
    this.core.toggleMute();
  }

  /** Lets go of everything that was watched. */
  clear(): void {
    this.core.close();
    this.post = undefined;
    this.stills = new Map();
    this.#positions.clear();
  }

  private turnTo(post: Post): void {
    const { core } = this;
    if (this.post) this.#positions.set(this.post.id, core.position);
    if (this.post && core.hasMoved) this.keepStill(this.post.id);
    const position = this.positionOf(post.id);
    this.post = post;
    const address = addressOf(post);
    if (!address) return core.close();
    core.open(address);
    core.renew = async () => addressOf(await getPostById(post.id));
    core.seek(position);
  }

  private keepStill(postId: string): void {
    const others = [...this.stills].filter(([id]) => id !== postId);
    const still = drawStill(this.core.video);
    this.stills = new Map([...others, [postId, still] as const].slice(-MOST_STILLS));
  }
}

/** What the video shows, no larger than it is seen. A card that is far away has no place for it. */
function drawStill(video: HTMLVideoElement): HTMLCanvasElement {
  const still = document.createElement("canvas");
  const width = Math.min(video.videoWidth, (video.clientWidth || innerWidth) * devicePixelRatio);
  still.width = width;
  still.height = (width * video.videoHeight) / video.videoWidth;
  still.getContext("2d")?.drawImage(video, 0, 0, still.width, still.height);
  return still;
}
