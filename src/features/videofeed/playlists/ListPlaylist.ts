import { makeAutoObservable, observableRef } from "mobx";
import type { Sequel } from "../../../posts/openPost";
import { isVideo, playbackUrl, type Post } from "../../../posts/Post";
import type { Playlist } from "../Playlist";

type ListSequel = Extract<Sequel, { kind: "list" }>;

/** After this many pages without a new video, `loadMore` stops searching. Its next call goes on from there. */
const MAX_PICTURE_PAGES = 5;

const isPlayable = (post: Post) => isVideo(post) && playbackUrl(post) !== "";

/** Copies the list's videos, so that changes to the list don't move them. */
export class ListPlaylist implements Playlist {
  videos: readonly Post[];
  readonly start: number;
  readonly playsOn = false;
  readonly refresh: Playlist["refresh"];
  readonly #list: ListSequel["list"];

  constructor(opened: Post, { list, startsHere = false }: ListSequel) {
    const { items } = list.posts;
    const place = items.findIndex(({ id }) => id === opened.id);
    const before = startsHere ? [] : items.slice(0, Math.max(place, 0)).filter(isPlayable);
    this.videos = [...before, opened, ...items.slice(place + 1).filter(isPlayable)];
    this.start = before.length;
    this.#list = list;
    // A refresh would begin at the top of the list, and not at the opened video.
    this.refresh = startsHere ? undefined : () => this.beginAnew();
    makeAutoObservable(this, { videos: observableRef });
  }

  async loadMore(): Promise<void> {
    const { posts } = this.#list;
    const shown = this.videos.length;
    for (let page = 0; page < MAX_PICTURE_PAGES; page++) {
      await posts.loadMore();
      this.append();
      if (this.videos.length > shown || !posts.canLoadMore) return;
    }
  }

  /** Reloads the list that the person came from, and scrolls it to its top. */
  private async beginAnew(): Promise<() => void> {
    this.#list.returns.send();
    await this.#list.refresh();
    return () => this.#list.posts.hasFailed || this.begin();
  }

  /** Adds what follows the feed's videos in the list, since newer posts may stand above them by now. */
  private append(): void {
    const known = new Set(this.videos.map(({ id }) => id));
    const { items } = this.#list.posts;
    const last = items.findLastIndex(({ id }) => known.has(id));
    this.videos = [...this.videos, ...items.slice(last + 1).filter(isPlayable)];
  }

  private begin(): void {
    const videos = this.#list.posts.items.filter(isPlayable);
    if (videos.length > 0) this.videos = videos;
  }
}
