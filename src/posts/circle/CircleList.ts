/*
 * Keeps the state of one list of posts and ties it to the player that shows the posts' videos. A
 * list is filled by `show` or `choose`, and a pull to refresh goes through `refresh`, after which
 * the player may pick a video anew. Opening a post hands its stop point to the other page, and
 * what that page gives back lets the video go on here.
 */
import { makeAutoObservable } from "mobx";
import { Broadcast } from "../../kernel/Broadcast";
import type { Destination } from "../../kernel/Destination";
import { type Page, PagedList } from "../../kernel/PagedList";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import {
  type CommentsVisit,
  videoFeedPage,
  postPage,
  type PostVisit,
  type LeftVideo,
} from "../openPost";
import { tellFailedRefresh } from "../../ui/tellFailedRefresh";
import { isGoingDown } from "../isGoingDown";
import type { Post } from "../Post";
import type { CirclePlayer } from "./CirclePlayer";

export class CircleList {
  readonly posts: PagedList<Post>;
  isRefreshing = false;
  scrollTop = 0;
  isGoingDown = false;
  /** Tells the view to scroll to the top. */
  readonly returns = new Broadcast<void>();

  constructor(
    fetchPage: (page: number) => Promise<Page<Post>>,
    readonly place: CardPlace,
    /** Lists that are never visible together can share a player. */
    readonly player: CirclePlayer,
  ) {
    this.posts = new PagedList(fetchPage);
    // `scrollTop` isn't observable, so a scroll step makes observers react only when `isGoingDown`
    // changes.
    makeAutoObservable(this, { place: false, player: false, scrollTop: false });
  }

  moveTo(scrollTop: number): void {
    // Needs the previous `scrollTop`, so it has to run before the next line overwrites it.
    this.isGoingDown = isGoingDown(this.isGoingDown, this.scrollTop, scrollTop);
    this.scrollTop = scrollTop;
  }

  async show(): Promise<void> {
    if (this.posts.state === "new") await this.posts.refresh();
    else await this.retry();
  }

  choose(): Promise<void> {
    // Clearing makes `show` load from the start. Without a network loaded posts stay, and `show`
    // only retries a load that has failed.
    if (navigator.onLine) this.posts.clear();
    else this.returns.send();
    return this.show();
  }

  async retry(): Promise<void> {
    if (this.posts.hasFailed) await this.posts.retry();
  }

  async refresh(): Promise<void> {
    // A second call returns at once and doesn't wait for the refresh that is under way.
    if (this.isRefreshing) return;
    this.isRefreshing = true;
    await this.posts.refresh();
    this.endRefresh();
  }

  removeWhere(isGone: (post: Post) => boolean): void {
    // `filter` makes a new array first, so the removals don't disturb the loop.
    for (const { id } of this.posts.items.filter(isGone)) this.posts.remove(id);
  }

  openPost(post: Post, comments?: CommentsVisit): Promise<void> {
    return this.goTo(postPage, { post, comments });
  }

  openVideo(post: Post): Promise<void> {
    return this.goTo(videoFeedPage, { post, sequel: { kind: "list", list: this } });
  }

  private async goTo<Visit extends PostVisit>(
    page: Destination<Visit>,
    visit: Visit,
  ): Promise<void> {
    const { place, player } = this;
    const { post } = visit;
    // The argument is worked out before the call, so `stopPointOf` has already stopped the post's
    // video here when the page is asked to open.
    const left = await page.open<LeftVideo>({
      ...visit,
      place,
      isFromCircle: true,
      left: player.stopPointOf(post.id),
    });
    if (!left) return;
    // Has to come before `show`, which reads the stored stop point when it turns to a post. The
    // post is looked up again because the list may have changed meanwhile. If it is gone, `show`
    // gets undefined and the video pauses or stops.
    player.goOnFrom(left);
    player.show(this.posts.items.find(({ id }) => id === post.id));
  }

  private endRefresh(): void {
    this.isRefreshing = false;
    // In any other state the player keeps its post and its place in it.
    if (this.posts.state === "ready") this.player.leave();
    tellFailedRefresh(this.posts);
  }
}
