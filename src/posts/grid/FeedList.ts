import { makeAutoObservable } from "mobx";
import { isGone, isPassing, NetworkError } from "../../api/ApiError";
import { Broadcast } from "../../kernel/Broadcast";
import { isFresh, now } from "../../kernel/clock";
import { type Page, PagedList } from "../../kernel/PagedList";
import { getPostById } from "../calls/postById";
import { isGoingDown } from "../isGoingDown";
import { lostPosts } from "../lostPosts";
import { favorites, likes } from "../marks/interactions";
import type { Post } from "../Post";
import { tellFailedRefresh } from "../../ui/tellFailedRefresh";
import { Masonry } from "./Masonry";
import { type KeptPosts, keptPosts, NOTHING_KEPT } from "./keptPosts";

export interface FeedSource {
  /** Missing for lists that the phone doesn't keep. */
  readonly key?: string;
  /** Whether the posts come in no fixed order. */
  readonly isMixed?: boolean;
  /** Lets guests open all posts of the list, not only the first ones. */
  readonly isFree?: boolean;
  fetch(page: number): Promise<Page<Post>>;
}

/** A list that is scrolled down by more than this many pixels is being read. */
const READING_FROM = 8;
/** `refreshFromTop` waits this long for the view to scroll to the top. */
const RETURN_MS = 300;
/** For this long, `reload` keeps the posts of a list that has no fixed order. */
const FRESH_MS = 60 * 60 * 1000;

export class FeedList {
  readonly posts = new PagedList<Post>((page) => this.#fetchPage(page));
  /** True during `refresh`, but not during `reload`. */
  isRefreshing = false;
  isFailureTold = false;
  /** The scroll position, which a new view of the list restores. */
  scrollTop = 0;
  readonly masonry = new Masonry();
  readonly moves = new Broadcast<number>();
  isGoingDown = false;
  /** Tells the view to scroll to the top. */
  readonly returns = new Broadcast<void>();
  /** Tells that `refresh` has begun. */
  readonly refreshes = new Broadcast<void>();
  /** A function, since the list may change to another city or another author. */
  readonly #source: () => FeedSource;
  #givenAt = 0;
  #unconfirmed = new Set<Post>();

  constructor(source: () => FeedSource) {
    this.#source = source;
    makeAutoObservable(this, { scrollTop: false });
  }

  /** Stays while another attempt is running. */
  get failure(): unknown {
    const { state, error } = this.posts;
    return state === "refreshing" || state === "refreshFailed" ? error : undefined;
  }

  get isMixed(): boolean {
    return this.#source().isMixed ?? false;
  }

  get isFree(): boolean {
    return this.#source().isFree ?? false;
  }

  get isOffline(): boolean {
    return this.failure instanceof NetworkError;
  }

  async show(): Promise<void> {
    if (this.posts.state !== "new") return this.retry();
    if (this.posts.items.length === 0) this.preview();
    await this.reload();
  }

  async refresh(): Promise<void> {
    if (this.isRefreshing) return;
    this.isRefreshing = true;
    this.isFailureTold = true;
    this.refreshes.send();
    await this.posts.refresh();
    this.endRefresh();
    tellFailedRefresh(this.posts);
  }

  async refreshFromTop(): Promise<void> {
    if (this.isRefreshing) return;
    this.returns.send();
    await new Promise((resolve) => setTimeout(resolve, RETURN_MS));
    await this.refresh();
  }

  reload(): Promise<void> {
    this.isFailureTold = false;
    return this.posts.refresh();
  }

  async retry(): Promise<void> {
    if (this.posts.hasFailed) await this.posts.retry();
  }

  /** To be called when the list is to show other posts, such as those of another city. */
  async turn(): Promise<void> {
    this.clear();
    await this.show();
  }

  clear(): void {
    this.posts.clear();
    this.scrollTop = 0;
  }

  changePerson(): void {
    const items = this.posts.items.map(countedAnew);
    this.posts.clear();
    this.#unconfirmed = new Set(items);
    this.posts.preview(items);
    this.#givenAt = now();
  }

  isUnconfirmed(post: Post): boolean {
    return this.#unconfirmed.has(post);
  }

  /** Loads a post anew that was loaded before somebody signed in or out. */
  async confirm(post: Post): Promise<void> {
    try {
      const current = await getPostById(post.id);
      if (!this.posts.items.includes(post)) return;
      this.posts.update(post.id, () => current);
      this.#keep();
    } catch (error) {
      if (isPassing(error) || !this.posts.items.includes(post)) return;
      this.#unconfirmed.delete(post);
      if (isGone(error)) lostPosts.send(post.id);
    }
  }

  /** To be called by the view on every scroll. */
  moveTo(scrollTop: number): void {
    this.isGoingDown = isGoingDown(this.isGoingDown, this.scrollTop, scrollTop);
    this.scrollTop = scrollTop;
    this.moves.send(scrollTop);
  }

  showBars(): void {
    this.isGoingDown = false;
  }

  isBeingRead(): boolean {
    return this.scrollTop > READING_FROM;
  }

  removeWhere(isMeant: (item: Post) => boolean): void {
    const gone = this.posts.items.filter(isMeant);
    if (gone.length === 0) return;
    for (const { id } of gone) this.posts.remove(id);
    this.#keep();
  }

  private endRefresh(): void {
    this.isRefreshing = false;
  }

  async #fetchPage(page: number): Promise<Page<Post>> {
    const { fetch, isMixed = false } = this.#source();
    const kept = this.#kept;
    const answer = await fetch(page);
    if (page > 1) return answer;

    const staysAsSeen = !this.isRefreshing && (this.isBeingRead() || (isMixed && this.#isFresh()));
    const items = staysAsSeen ? below(this.posts.items, answer.items) : answer.items;
    if (!staysAsSeen) this.#givenAt = now();
    kept.write({ time: this.#givenAt, posts: items });
    return { ...answer, items };
  }

  get #kept(): KeptPosts {
    const { key } = this.#source();
    return key === undefined ? NOTHING_KEPT : keptPosts(key);
  }

  #keep(): void {
    this.#kept.write({ time: this.#givenAt, posts: this.posts.items });
  }

  #isFresh(): boolean {
    return isFresh(this.#givenAt, FRESH_MS);
  }

  private preview(): void {
    const { time, posts } = this.#kept.read();
    this.#givenAt = time;
    this.posts.preview(posts);
  }
}

/** Adds the newer posts at the end. Those on show stay in their places, but as they are now. */
const below = (shown: readonly Post[], newer: readonly Post[]): Post[] =>
  Array.from(new Map([...shown, ...newer].map((post) => [post.id, post])).values());

const countedAnew = (item: Post): Post => ({
  ...item,
  isLiked: likes.isOn(item.id),
  isFavorited: favorites.isOn(item.id),
});
