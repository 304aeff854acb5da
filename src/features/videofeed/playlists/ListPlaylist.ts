import { makeAutoObservable, observableRef } from "mobx";
import type { Sequel } from "../../../posts/openPost";
import { isVideo, playbackUrl, type Post } from "../../../posts/Post";
import type { Playlist } from "../Playlist";

type ListSequel = Extract<Sequel, { kind: "list" }>;

/** So many pages in a row may hold pictures only, before the next call goes on. */
const MAX_PICTURE_PAGES = 5;

const isPlayable = (post: Post) => isVideo(post) && playbackUrl(post) !== "";

/**
 * The list that the person came from, which grows for both. It is copied: whatever happens to the list
 * meanwhile, no video changes its place under the person's eyes.
 */
export class ListPlaylist implements Playlist {
  videos: readonly Post[];
  readonly start: number;
  readonly playsOn = false;
  readonly refresh: Playlist["refresh"];
  readonly #list: ListSequel["list"];
  /** How much of the list has been taken over. */
  #taken: number;

  constructor(opened: Post, { list, startsHere = false }: ListSequel) {
    const { items } = list.posts;
    const place = items.findIndex(({ id }) => id === opened.id);
    const before = startsHere ? [] : items.slice(0, Math.max(place, 0)).filter(isPlayable);
    this.videos = [...before, opened, ...items.slice(place + 1).filter(isPlayable)];
    this.start = before.length;
    this.#list = list;
    this.#taken = items.length;
    // The top of the list is elsewhere for whoever began in its middle: a pull would lose their place.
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

  /** The list begins anew for both, so whoever goes back finds its top too. */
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
