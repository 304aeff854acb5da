import { makeAutoObservable } from "mobx";
import { session } from "../../api/Session";
import { Scope } from "../../kernel/Scope";
import { SOURCE } from "../../posts/interactions";
import type { DramaVisit } from "../../posts/openPost";
import type { Post } from "../../posts/Post";
import type { Playlist } from "./Playlist";
import { playlistFor } from "./playlistFor";
import { VideoItemController } from "./VideoItemController";

/** So many videos a guest may see; then the feed asks for a login. */
const FREE_VIDEOS = 5;
/** More videos are fetched when so few are left. */
const NEAR_END = 4;

/** The video feed: one video at a time, with its neighbours ready. */
export class DramaController {
  readonly scope = new Scope();
  readonly playlist: Playlist;
  index: number;
  /** The comments are open, and the video plays small above them. */
  isCommenting = false;
  readonly #items = new Map<number, VideoItemController>();

  constructor(
    visit: DramaVisit,
    private readonly leave: () => void,
  ) {
    this.playlist = playlistFor(visit);
    this.index = this.playlist.start;
    makeAutoObservable<this, "leave">(
      this,
      { scope: false, playlist: false, leave: false },
      { autoBind: true },
    );
  }

  onOpen(): void {
    this.scope.add(() => this.close());
    this.settle();
  }

  get videos(): readonly Post[] {
    return this.playlist.videos;
  }

  get isWalled(): boolean {
    return !session.isAuthenticated && this.videos.length >= FREE_VIDEOS;
  }

  /** The videos, and for a guest the login after them. */
  get pageCount(): number {
    return this.isWalled ? FREE_VIDEOS + 1 : this.videos.length;
  }

  itemAt(index: number): VideoItemController | undefined {
    const post = this.isWalled && index >= FREE_VIDEOS ? undefined : this.videos[index];
    if (!post) return undefined;
    const present = this.#items.get(index);
    if (present) return present;
    const item = new VideoItemController(post, { source: SOURCE.elsewhere, onGone: this.leave });
    this.#items.set(index, item);
    return item;
  }

  /** The finger has turned to another video; it starts while it still slides in. */
  turnTo(index: number): void {
    if (index === this.index) return;
    this.#items.get(this.index)?.deactivate();
    this.index = index;
    this.settle();
  }

  setCommenting(isCommenting: boolean): void {
    this.isCommenting = isCommenting;
  }

  /** Another page lies over the feed: nothing plays, and only the video on show keeps its player. */
  cover(): void {
    for (const [index, item] of this.#items) {
      item.player?.pause();
      if (index !== this.index) item.release();
    }
  }

  uncover(): void {
    this.settle();
  }

  private settle(): void {
    for (const [index, item] of this.#items) {
      if (Math.abs(index - this.index) <= 1) continue;
      item.scope.end();
      this.#items.delete(index);
    }
    this.itemAt(this.index)?.activate();
    this.itemAt(this.index + 1)?.prepare();
    const shown = this.videos[this.index];
    if (shown && !this.isWalled && this.index >= this.videos.length - NEAR_END)
      void this.playlist.loadMore(shown);
  }

  private close(): void {
    for (const item of this.#items.values()) item.scope.end();
    this.#items.clear();
  }
}
