/*
 * Holds the replies to one comment and merges three sources for display: those that came with the
 * comment, those loaded page by page, and those written here. How far the replies are unfolded
 * decides which sources are shown. The count starts from the comment's own number and follows
 * `add` and `remove`, so it can exceed what has been loaded.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { PagedList } from "../../kernel/PagedList";
import type { Comment } from "./Comment";
import type { CommentPage } from "./commentApi";

/**
 * "few" shows the replies that came with the comment and those written here, "all" adds the loaded
 * pages, and "none" shows nothing.
 */
type Extent = "few" | "all" | "none";

export class CommentReplies {
  count: number;

  readonly list: PagedList<Comment>;
  private extent: Extent = "few";
  private near: readonly Comment[];
  private written: readonly Comment[] = [];
  readonly #firstId: string | undefined;

  /** The reply with the id `firstId` is shown before the others. */
  constructor(root: Comment, load: (page: number) => Promise<CommentPage>, firstId?: string) {
    this.count = root.replyCount;
    this.near = root.replies;
    this.list = new PagedList(load);
    this.#firstId = firstId;
    // Only the references are observed, so the two arrays must be replaced, never changed in
    // place.
    makeAutoObservable<this, "near" | "written">(this, {
      near: observableRef,
      written: observableRef,
    });
  }

  get shown(): readonly Comment[] {
    if (this.extent === "none") return [];
    const loaded = this.extent === "all" ? this.list.items : [];
    const all = [...this.near, ...loaded, ...this.written];
    // A repeated id keeps its first place but takes the last copy: near [a], loaded [b, a2] and
    // written [b2] give [a2, b2].
    const unique = [...new Map(all.map((comment) => [comment.id, comment])).values()];
    // The sort is stable, so only the reply with the first id moves up and the others keep their
    // order.
    return unique.toSorted((a, b) => Number(this.isFirst(b)) - Number(this.isFirst(a)));
  }

  get hiddenCount(): number {
    return Math.max(0, this.count - this.shown.length);
  }

  get isOpen(): boolean {
    return this.extent === "all";
  }

  get isLoading(): boolean {
    return this.list.isLoading || this.list.isLoadingMore;
  }

  get hasFailed(): boolean {
    return this.isOpen && this.list.hasFailed;
  }

  get hasMore(): boolean {
    return this.isOpen ? this.list.canLoadMore : this.hiddenCount > 0;
  }

  /**
   * The first call loads a page, and a call while open loads the next one or repeats a failed one.
   * After `hide`, it only shows again what was loaded. Whether to load must be settled before
   * `extent` changes, because `isOpen` depends on it.
   */
  async showMore(): Promise<void> {
    const isNextWanted = this.isOpen || this.list.state === "new";
    this.extent = "all";
    if (isNextWanted) await this.list.loadMore();
  }

  hide(): void {
    this.extent = "none";
  }

  /**
   * Unfolds hidden replies as far as "few", or the person wouldn't see what was just written.
   */
  add(reply: Comment): void {
    if (this.extent === "none") this.extent = "few";
    this.written = [...this.written, reply];
    this.count++;
  }

  /**
   * The count falls even if the id isn't held here, so call this once for each deleted reply of
   * this comment.
   */
  remove(id: string): void {
    const isOther = (comment: Comment) => comment.id !== id;
    this.near = this.near.filter(isOther);
    this.written = this.written.filter(isOther);
    this.list.remove(id);
    this.count--;
  }

  private isFirst({ id }: Comment): boolean {
    return id === this.#firstId;
  }
}
