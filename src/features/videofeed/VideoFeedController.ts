import { makeAutoObservable, reaction } from "mobx";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import type { PageEntry } from "../../kernel/PageEntry";
import { pages } from "../../kernel/PageStack";
import { Scope } from "../../kernel/Scope";
import { appLifecycle } from "../../platform/appLifecycle";
import { SOURCE } from "../../posts/marks/interactions";
import type { LeftVideo, VideoFeedVisit } from "../../posts/openPost";
import { lostPeople } from "../../posts/people/lostPeople";
import type { Post } from "../../posts/Post";
import { addUserViewRecord } from "../../posts/calls/viewRecords";
import { Neighbours } from "./Neighbours";
import type { Playlist } from "./Playlist";
import { playlistFor } from "./playlistFor";
import { VideoItemController } from "./VideoItemController";
import { VideoStay } from "./VideoStay";

/** Only this many videos at the start of a feed are open to guests. */
const FREE_VIDEOS = 5;
/** The feed fetches more videos when the one on show is among this many last ones. */
const NEAR_END = 4;
const WATCHED_AFTER_MS = 300;
const PAUSE_MS = 500;

export type FeedMode = "watching" | "commenting" | "fullscreen";

export class VideoFeedController {
  readonly scope = new Scope();
  readonly playlist: Playlist;
  index: number;
  mode: FeedMode = "watching";
  /** How far the comments are dragged down, in pixels. */
  commentsDrag = 0;
  isRefreshing = false;
  result: LeftVideo | undefined = undefined;
  private readonly lostAuthors = new Set<string>();
  readonly #page: PageEntry;
  /** By post id. */
  readonly #items = new Map<string, VideoItemController>();
  readonly #neighbours = new Neighbours(this);
  readonly #recorded = new Set<string>();
  #stay: VideoStay | undefined;

  constructor(
    readonly visit: VideoFeedVisit,
    page: PageEntry,
  ) {
    this.#page = page;
    this.playlist = playlistFor(visit);
    this.index = this.playlist.start;
    makeAutoObservable(this, { playlist: false, visit: false }, { autoBind: true });
  }

  onOpen(): void {
    this.scope.add(() => this.close());
    this.scope.add(
      appLifecycle.observe((state) => {
        if (state !== "resumed") this.endStay();
        else this.settle();
      }),
    );
    this.scope.add(
      reaction(
        () => this.current?.player?.state === "ended",
        (hasEnded) => hasEnded && this.goOn(),
      ),
    );
    this.scope.add(reaction(() => this.isWalled, this.settle));
    this.scope.add(lostPeople.listen((personId) => this.losePerson(personId)));
    this.settle();
    // Without other videos, the feed would close if the author is blocked on a page above it.
    if (this.#isCovered) this.lookForMore();
  }

  get videos(): readonly Post[] {
    return this.playlist.videos.filter(({ userId }) => !this.lostAuthors.has(userId));
  }

  get isWalled(): boolean {
    return !session.isAuthenticated && this.videos.length >= FREE_VIDEOS;
  }

  /** After a guest's free videos comes one more page, which asks for a login. */
  get pageCount(): number {
    return this.isWalled ? FREE_VIDEOS + 1 : this.videos.length;
  }

  get #isCovered(): boolean {
    return pages.topPage !== this.#page;
  }

  get current(): VideoItemController | undefined {
    return this.itemAt(this.index);
  }

  itemAt(index: number): VideoItemController | undefined {
    const post = this.isWalled && index >= FREE_VIDEOS ? undefined : this.videos[index];
    if (!post) return undefined;
    const present = this.#items.get(post.id);
    if (present) return present;
    const { isFromCircle, left, comments } = this.visit;
    const isOpened = post.id === this.visit.post.id;
    const item = new VideoItemController(post, {
      source: isFromCircle ? SOURCE.circle : SOURCE.elsewhere,
      onGone: () => pages.remove(this.#page),
      ...(isOpened && { left, comments }),
    });
    this.#items.set(post.id, item);
    return item;
  }

  turnTo(index: number): void {
    this.index = index;
    this.settle();
  }

  /** Prepares the video that a finger begins to pull in. */
  headFor(index: number): void {
    this.itemAt(index)?.prepare();
  }

  lookForMore(): void {
    const { current } = this;
    if (current && !this.isWalled) void this.playlist.loadMore(current.post);
  }

  async refresh(): Promise<void> {
    const { playlist, isRefreshing } = this;
    if (!playlist.refresh || isRefreshing) return;
    this.isRefreshing = true;
    try {
      const begin = await playlist.refresh();
      // A person who has swiped on during the reload stays at their video.
      if (this.index === 0 && !this.scope.ended) this.beginAnew(begin);
    } finally {
      this.endRefresh();
    }
  }

  modeOf(item: VideoItemController): FeedMode {
    // While watching, `current` isn't read, so that a swipe doesn't redraw every video.
    return this.mode !== "watching" && item === this.current ? this.mode : "watching";
  }

  setMode(mode: FeedMode): void {
    this.mode = mode;
    this.commentsDrag = 0;
  }

  dragComments(distance: number): void {
    this.commentsDrag = distance;
  }

  cover(): void {
    this.#neighbours.stop();
    this.endStay();
    const { current } = this;
    for (const item of this.#items.values()) {
      if (item === current) item.cover();
      else item.release();
    }
  }

  dropFar(): void {
    this.keepOnly(this.videos.slice(Math.max(0, this.index - 1), this.index + 2));
  }

  settle(): void {
    if (this.#isCovered) return;
    // After a login, the page that asked for it is gone, and the index may be too high.
    this.index = Math.max(0, Math.min(this.index, this.pageCount - 1));
    const { current } = this;
    current?.activate();
    for (const item of this.#items.values()) if (item !== current) item.deactivate();
    if (this.#stay?.item !== current) this.endStay();
    if (!current) return;
    this.#stay ??= new VideoStay(current, this.visit.place);
    this.#neighbours.getReady(this.index);
    this.record(current.post);
    this.#bringUpToDate(current);
    if (this.index >= this.videos.length - NEAR_END) this.lookForMore();
  }

  #bringUpToDate({ shown }: VideoItemController): void {
    this.scope.after(WATCHED_AFTER_MS, () => {
      if (this.current?.shown === shown) bestEffort(shown.load());
    });
  }

  private goOn(): void {
    const { current, index } = this;
    if (!current) return;
    const isLast = index + 1 >= this.videos.length;
    // Tries again to fetch more videos, since the first attempt may have failed.
    if (isLast) this.lookForMore();
    if (isLast || !this.playlist.playsOn) return current.player?.replay();
    this.scope.after(PAUSE_MS, () => {
      // The person may have rewound the video or left it during the pause.
      if (this.#isCovered || this.current !== current || current?.player?.state !== "ended") return;
      // Plays the same video again while an overlay such as its comments is open.
      if (pages.top === this.#page || this.mode === "fullscreen") this.turnTo(index + 1);
      else current.player.replay();
    });
  }

  private beginAnew(begin: () => void): void {
    begin();
    this.keepOnly(this.videos);
    this.settle();
  }

  /** The next video takes the place of one whose author is blocked. */
  private losePerson(personId: string): void {
    const earlier = this.videos.slice(0, this.index);
    this.index = earlier.filter(({ userId }) => userId !== personId).length;
    this.beginAnew(() => this.lostAuthors.add(personId));
    if (this.videos.length === 0) pages.remove(this.#page);
  }

  private endRefresh(): void {
    this.isRefreshing = false;
  }

  private keepOnly(posts: readonly Post[]): void {
    const ids = new Set(posts.map(({ id }) => id));
    for (const [id, item] of this.#items) {
      if (ids.has(id)) continue;
      item.scope.end();
      this.#items.delete(id);
    }
  }

  private record(post: Post): void {
    if (this.#recorded.has(post.id)) return;
    this.#recorded.add(post.id);
    bestEffort(addUserViewRecord(post, this.visit));
  }

  private endStay(): void {
    this.#stay?.end();
    this.#stay = undefined;
  }

  private close(): void {
    this.#neighbours.stop();
    this.endStay();
    const { current } = this;
    for (const item of this.#items.values()) item.scope.end();
    if (current?.left) this.result = { postId: current.post.id, ...current.left };
  }
}
