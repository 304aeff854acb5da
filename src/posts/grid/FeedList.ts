import { makeAutoObservable } from "mobx";
import { isGone, isPassing, messageOf, NetworkError } from "../../api/ApiError";
import { Broadcast } from "../../kernel/Broadcast";
import { isFresh, now } from "../../kernel/clock";
import { type Page, PagedList } from "../../kernel/PagedList";
import { getPostById } from "../calls/postById";
import { lostPosts } from "../lostPosts";
import { favorites, likes } from "../marks/interactions";
import type { Post } from "../Post";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { Masonry } from "./Masonry";
import { type KeptPosts, keptPosts, NOTHING_KEPT } from "./keptPosts";

export interface FeedSource {
  /** Under which the phone keeps the first page; none for what lies on the phone anyway. */
  readonly key?: string;
  /** The server gives other posts each time, in no order. */
  readonly isMixed?: boolean;
  /** Guests may open all of its posts. */
  readonly isFree?: boolean;
  fetch(page: number): Promise<Page<Post>>;
}

/** Scrolled further than this, a list is being read: then nothing may change under the eyes. */
const READING_FROM = 8;
/** Less in one frame says nothing about where a finger wants to go. */
const JITTER = 2;
/** How long the way back to the top takes. */
const RETURN_MS = 300;
/** Mixed posts of so long ago may stay on the screen, so that a start changes nothing there. */
const FRESH_MS = 60 * 60 * 1000;

/**
 * One list of the home feed. It shows what the last visit left on the phone at once, and asks the
 * server behind it.
 */
export class FeedList {
  readonly posts = new PagedList<Post>((page) => this.#fetchPage(page));
  /** The person asked for newer posts and waits for them. */
  isRefreshing = false;
  /** The person asked, and was told what came of it: no lasting hint is needed. */
  isFailureTold = false;
  /** How far the list is scrolled: its view comes back to there. */
  scrollTop = 0;
  /** Where its cards lie: a view that is made anew has them there again. */
  readonly masonry = new Masonry();
  /** Each new `scrollTop`. */
  readonly moves = new Broadcast<number>();
  /** The person reads on downwards, so bars above the list may give way. */
  isGoingDown = false;
  /** Tells the view to go to the top. */
  readonly returns = new Broadcast<void>();
  /** Tells that the person asked for something newer. */
  readonly refreshes = new Broadcast<void>();
  /** Asked anew for each request, since a list may turn to another city or person. */
  readonly #source: () => FeedSource;
  /** When the server gave the posts at the top. */
  #givenAt = 0;
  /** Posts that show with the marks and counts of another person. */
  #unconfirmed = new Set<Post>();

  constructor(source: () => FeedSource) {
    this.#source = source;
    makeAutoObservable(this, { scrollTop: false });
  }

  /** Why the posts shown aren't the newest; stays while another attempt is under way. */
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

  /** For a list that comes into sight: begins it, or goes on with what failed. */
  async show(): Promise<void> {
    if (this.posts.state !== "new") return this.retry();
    if (this.posts.items.length === 0) this.preview();
    await this.reload();
  }

  /** Brings the newest posts because the person wants them. A failure leaves what is shown, and says so. */
  async refresh(): Promise<void> {
    if (this.isRefreshing) return;
    this.isRefreshing = true;
    this.isFailureTold = true;
    this.refreshes.send();
    await this.posts.refresh();
    this.endRefresh();
    if (this.failure && this.posts.items.length > 0)
      CustomSnackBar.showCenterToast(`加载数据失败：${messageOf(this.failure)}`);
  }

  /** As `refresh`, from wherever the person is in the list. */
  async refreshFromTop(): Promise<void> {
    if (this.isRefreshing) return;
    this.returns.send();
    await new Promise((resolve) => setTimeout(resolve, RETURN_MS));
    await this.refresh();
  }

  /** Brings the newest posts without a word. */
  reload(): Promise<void> {
    this.isFailureTold = false;
    return this.posts.refresh();
  }

  async retry(): Promise<void> {
    if (this.posts.hasFailed) await this.posts.retry();
  }

  /** For another city or person: nothing of the former one stays. */
  async turn(): Promise<void> {
    this.clear();
    await this.show();
  }

  clear(): void {
    this.posts.clear();
    this.scrollTop = 0;
  }

  /** For another person in front of the phone: all stays in its place. */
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

  /** Brings a post up to date where it stands, or finds it gone. After a failure that passes it stays unconfirmed. */
  async confirm(post: Post): Promise<void> {
    try {
      const current = await getPostById(post.id);
      // The list may be another person's or another city's by now.
      if (!this.posts.items.includes(post)) return;
      this.posts.update(post.id, () => current);
      this.#keep();
    } catch (error) {
      if (isPassing(error) || !this.posts.items.includes(post)) return;
      this.#unconfirmed.delete(post);
      if (isGone(error)) lostPosts.send(post.id);
    }
  }

  /** The view tells how far it is scrolled. */
  moveTo(scrollTop: number): void {
    const way = scrollTop - this.scrollTop;
    this.scrollTop = scrollTop;
    if (scrollTop <= 0) this.isGoingDown = false;
    else if (Math.abs(way) > JITTER) this.isGoingDown = way > 0;
    this.moves.send(scrollTop);
  }

  showBars(): void {
    this.isGoingDown = false;
  }

  /** Whether the person has scrolled down into it. */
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

/** The newer posts follow the shown ones, which are brought up to date. */
function below(shown: readonly Post[], newer: readonly Post[]): Post[] {
  const byId = new Map(newer.map((item) => [item.id, item]));
  return [...shown.map((item) => byId.get(item.id) ?? item), ...newer];
}

/**
 * Takes the likes and favourites of whoever is signed in now as counted already: they may be older than the
 * post's numbers.
 */
const countedAnew = (item: Post): Post => ({
  ...item,
  isLiked: likes.isOn(item.id),
  isFavorited: favorites.isOn(item.id),
});
