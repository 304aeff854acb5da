/*
 * Loads what surrounds the video on show, in order of need and without taking bandwidth from it.
 * Each `getReady` ends the work for the earlier index, and the signal makes its pending waits
 * reject, so only one run goes on at a time.
 */
import { when } from "mobx";
import { bestEffort } from "../../kernel/bestEffort";
import { Scope } from "../../kernel/Scope";
import { precacheImages } from "../../media/precacheImages";
import { partOfScreen } from "../../media/ShownSize";
import { addressOf } from "../../posts/addressOf";
import { StreamWarmup } from "../../player/StreamWarmup";
import { type Post, posterOf } from "../../posts/Post";
import type { VideoItemController } from "./VideoItemController";

/** How many videos after the next one have their beginnings loaded into the browser's cache. */
const WARMED = 2;
/** Covers are loaded this many videos ahead. */
const COVERS = 10;

interface Feed {
  readonly videos: readonly Post[];
  itemAt(index: number): VideoItemController | undefined;
  dropFar(): void;
}

export class Neighbours {
  #work = new Scope();
  readonly #covers = new Set<string>();

  constructor(private readonly feed: Feed) {}

  getReady(index: number): void {
    this.stop();
    this.#work = new Scope();
    bestEffort(this.prepareAfter(index, this.#work.signal));
  }

  stop(): void {
    this.#work.end();
  }

  private async prepareAfter(index: number, signal: AbortSignal): Promise<void> {
    const { feed } = this;
    const shown = feed.itemAt(index)?.player;
    // There is room if no player wants to play, or if the shown one has started moving and has
    // enough loaded.
    const hasRoom = () => !shown?.isWanted || (shown.hasMoved && shown.hasEnough);

    await when(hasRoom, { signal });
    feed.dropFar();
    // At the end of the list this waits until more videos have been fetched.
    await when(() => feed.videos.length > index + 1, { signal });
    const next = feed.itemAt(index + 1)?.prepare();
    const later = feed.videos.slice(index + 2, index + 2 + WARMED);
    // With index 3, the next video is 4, `later` holds 5 and 6, and covers load for 5 to 13, the
    // tenth video ahead.
    this.loadCovers(feed.videos.slice(index + 2, index + 1 + COVERS));

    await when(() => !next || next.hasPicture || next.state === "failed", { signal });
    feed.itemAt(index - 1)?.prepare();
    for (const post of later) {
      await when(hasRoom, { signal });
      // One failed warmup doesn't keep the other from being tried. After an abort, the `when`
      // above rejects and ends the loop.
      await StreamWarmup.warmup(addressOf(post), signal).catch(() => {});
    }
  }

  private loadCovers(posts: readonly Post[]): void {
    const missing = posts.map(posterOf).filter((url) => !this.#covers.has(url));
    for (const url of missing) this.#covers.add(url);
    bestEffort(precacheImages(missing, partOfScreen(1)));
  }
}
