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
  readonly #posts: ListSequel["posts"];
  /** How much of the list has been taken over. */
  #taken: number;

  constructor(opened: Post, { posts, startsHere = false }: ListSequel) {
    const items = posts.items;
    const place = items.findIndex(({ id }) => id === opened.id);
    const before = startsHere ? [] : items.slice(0, Math.max(place, 0)).filter(isPlayable);
    this.videos = [...before, opened, ...items.slice(place + 1).filter(isPlayable)];
    this.start = before.length;
    this.#posts = posts;
    this.#taken = items.length;
    this.refresh = startsHere ? undefined : () => this.fetchAnew();
    makeAutoObservable(this, { videos: observableRef, refresh: false });
  }

  async loadMore(): Promise<void> {
    const posts = this.#posts;
    const shown = this.videos.length;
    for (let page = 0; page < MAX_PICTURE_PAGES; page++) {
      await posts.loadMore();
      const news = posts.items.slice(this.#taken).filter(isPlayable);
      this.#taken = Math.max(this.#taken, posts.items.length);
      this.append(news);
      if (this.videos.length > shown || !posts.canLoadMore) return;
    }
  }

  private async fetchAnew(): Promise<() => void> {
    await this.#posts.refresh();
    if (this.#posts.hasFailed) throw this.#posts.error;
    return () => this.begin();
  }

  private append(news: readonly Post[]): void {
    if (news.length > 0) this.videos = [...this.videos, ...news];
  }

  private begin(): void {
    const { items } = this.#posts;
    const videos = items.filter(isPlayable);
    if (videos.length === 0) return;
    this.#taken = items.length;
    this.videos = videos;
  }
}
