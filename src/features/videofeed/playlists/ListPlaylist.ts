import { makeAutoObservable, observableRef } from "mobx";
import type { Sequel } from "../../../posts/openPost";
import { isVideo, playbackUrl, type Post } from "../../../posts/Post";
import type { Playlist } from "../Playlist";

type ListSequel = Extract<Sequel, { kind: "list" }>;

/** After this many pages without a video, `loadMore` stops searching. Its next call goes on from there. */
const MAX_PICTURE_PAGES = 5;

const isPlayable = (post: Post) => isVideo(post) && playbackUrl(post) !== "";

/** Copies the list's videos, so that changes to the list don't move them. */
export class ListPlaylist implements Playlist {
  videos: readonly Post[];
  readonly start: number;
  readonly playsOn = false;
  readonly refresh: Playlist["refresh"];
  readonly #list: ListSequel["list"];
  #taken: number;

  constructor(opened: Post, { list, startsHere = false }: ListSequel) {
    const { items } = list.posts;
    const place = items.findIndex(({ id }) => id === opened.id);
    const before = startsHere ? [] : items.slice(0, Math.max(place, 0)).filter(isPlayable);
    this.videos = [...before, opened, ...items.slice(place + 1).filter(isPlayable)];
    this.start = before.length;
    this.#list = list;
    this.#taken = items.length;
    // A refresh would begin at the top of the list, and not at the opened video.
    this.refresh = startsHere ? undefined : () => this.beginAnew();
    makeAutoObservable(this, { videos: observableRef });
  }

  async loadMore(): Promise<void> {
    const { posts } = this.#list;
    const shown = this.videos.length;
    for (let page = 0; page < MAX_PICTURE_PAGES; page++) {
      await posts.loadMore();
      const news = posts.items.slice(this.#taken).filter(isPlayable);
      this.#taken = Math.max(this.#taken, posts.items.length);
      this.append(news);
      if (this.videos.length > shown || !posts.canLoadMore) return;
    }
  }

  /** Reloads the list that the person came from, and scrolls it to its top. */
  private async beginAnew(): Promise<() => void> {
    this.#list.returns.send();
    await this.#list.refresh();
    return () => this.#list.posts.hasFailed || this.begin();
  }

  private append(news: readonly Post[]): void {
    if (news.length > 0) this.videos = [...this.videos, ...news];
  }

  private begin(): void {
    const { items } = this.#list.posts;
    const videos = items.filter(isPlayable);
    if (videos.length === 0) return;
    this.#taken = items.length;
    this.videos = videos;
  }
}
