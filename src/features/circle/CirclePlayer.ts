import { makeAutoObservable, observableRef } from "mobx";
import { OssUrlHelper } from "../../media/OssUrlHelper";
import { lastPositions } from "../../player/lastPositions";
import { PlayerCore } from "../../player/PlayerCore";
import { playbackUrl, type Post } from "../../posts/Post";

/** Cards farther away show their covers again. */
const MOST_STILLS = 4;
/** In seconds. Less isn't worth a jump. */
const NEAR = 0.3;

/**
 * The one player of the circle. It goes to the card whose turn it is, and leaves on the former one the
 * picture at which it stopped: there it goes on when it comes back.
 */
export class CirclePlayer {
  readonly core = new PlayerCore();
  /** Whose video it holds. */
  post: Post | undefined = undefined;
  /** Holds for all videos, until the person changes it. */
  isMuted = true;
  /** By post, the pictures at which videos stopped. */
  stills: ReadonlyMap<string, HTMLCanvasElement> = new Map();
  #isOnShow = false;

  constructor() {
    this.core.video.loop = true;
    this.core.setVolume(0);
    makeAutoObservable(this, { core: false, post: observableRef, stills: observableRef });
  }

  /** Plays the post's video where it was left. Without one, nothing plays. */
  show(post: Post | undefined): void {
    if (!post) return this.core.pause();
    if (post.id !== this.post?.id) this.turnTo(post);
    if (this.#isOnShow) this.core.play();
  }

  /** The circle comes into sight. Another page may have shown more of the video. */
  enter(): void {
    this.#isOnShow = true;
    if (!this.post) return;
    const position = this.positionOf(this.post.id);
    if (Math.abs(position - this.core.position) > NEAR) this.core.seek(position);
    this.core.play();
  }

  leave(): void {
    this.#isOnShow = false;
    this.core.pause();
    this.keepPosition();
  }

  toggleMute(): void {
    this.isMuted = !this.isMuted;
    this.core.setVolume(this.isMuted ? 0 : 1);
  }

  /** In seconds. */
  positionOf(postId: string): number {
    return lastPositions.get(postId) ?? 0;
  }

  private turnTo(post: Post): void {
    const { core } = this;
    this.keepPosition();
    if (this.post && core.hasMoved) this.keepStill(this.post.id);
    this.post = post;
    const address = OssUrlHelper.normalizePlaybackUrl(playbackUrl(post));
    if (!address) return core.close();
    core.open(OssUrlHelper.smartOptimizeVideoUrl(address));
    core.seek(this.positionOf(post.id));
  }

  private keepPosition(): void {
    if (this.post) lastPositions.set(this.post.id, this.core.position);
  }

  private keepStill(postId: string): void {
    const others = [...this.stills].filter(([id]) => id !== postId);
    const still = drawStill(this.core.video);
    this.stills = new Map([...others, [postId, still] as const].slice(-MOST_STILLS));
  }
}

/** What the video shows, no larger than it is seen. */
function drawStill(video: HTMLVideoElement): HTMLCanvasElement {
  const still = document.createElement("canvas");
  const width = Math.min(video.videoWidth, video.clientWidth * devicePixelRatio);
  still.width = width;
  still.height = (width * video.videoHeight) / video.videoWidth;
  still.getContext("2d")?.drawImage(video, 0, 0, still.width, still.height);
  return still;
}
