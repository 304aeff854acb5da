import { makeAutoObservable } from "mobx";
import { messageOf } from "../../api/ApiError";
import { Broadcast } from "../../kernel/Broadcast";
import type { Destination } from "../../kernel/Destination";
import { type Page, PagedList } from "../../kernel/PagedList";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import {
  type CommentsVisit,
  videoFeedPage,
  postPage,
  type PostVisit,
  type LeftVideo,
} from "../openPost";
import type { Post } from "../Post";
import type { CirclePlayer } from "./CirclePlayer";

/** Posts that show as the circle's do. */
export class CircleList {
  readonly posts: PagedList<Post>;
  /** The person asked for newer posts and waits for them. */
  isRefreshing = false;
  /** In pixels. */
  scrollTop = 0;
  /** Tells the view to go to the top. */
  readonly returns = new Broadcast<void>();

  constructor(
    fetchPage: (page: number) => Promise<Page<Post>>,
    /** Where its cards are counted. */
    readonly place: CardPlace,
    /** Plays the videos in the cards. Lists that are never in sight together share one. */
    readonly player: CirclePlayer,
  ) {
    this.posts = new PagedList(fetchPage);
    makeAutoObservable(this, { place: false, player: false, scrollTop: false });
  }

  /** For a list that comes into sight: begins it, or goes on with what failed. */
  async show(): Promise<void> {
    if (this.posts.state === "new") await this.posts.refresh();
    else await this.retry();
  }

  /** The person turns to it: it begins anew. Without a network it keeps the posts that it has. */
  choose(): Promise<void> {
    if (navigator.onLine) this.posts.clear();
    else this.returns.send();
    return this.show();
  }

  async retry(): Promise<void> {
    if (this.posts.hasFailed) await this.posts.retry();
  }

  /** Brings the newest posts because the person wants them. A failure leaves what is shown, and says so. */
  async refresh(): Promise<void> {
    if (this.isRefreshing) return;
    this.isRefreshing = true;
    await this.posts.refresh();
    this.endRefresh();
  }

  removeWhere(isGone: (post: Post) => boolean): void {
    for (const { id } of this.posts.items.filter(isGone)) this.posts.remove(id);
  }

  /** Opens the post's page, at its comments if that is wanted. */
  openPost(post: Post, comments?: CommentsVisit): Promise<void> {
    return this.goTo(postPage, { post, ...(comments && { comments }) });
  }

  /** A tap on a video leads to the video feed, which goes on through the list. */
  openVideo(post: Post): Promise<void> {
    return this.goTo(videoFeedPage, { post, sequel: { kind: "list", list: this } });
  }

  /** The video goes on in the other page, and here again from where it was left there. */
  private async goTo<Visit extends PostVisit>(
    page: Destination<Visit>,
    visit: Visit,
  ): Promise<void> {
    const { place, player } = this;
    const { post } = visit;
    const left = await page.open<LeftVideo>({
      ...visit,
      place,
      isFromCircle: true,
      left: player.stopPointOf(post.id),
    });
    if (!left) return;
    player.goOnFrom(left);
    // Finds nothing, and so plays nothing, if the post was deleted on the other page or its author blocked.
    player.show(this.posts.items.find(({ id }) => id === post.id));
  }

  private endRefresh(): void {
    this.isRefreshing = false;
    const { items, state, error } = this.posts;
    // An empty page says it in its own place.
    if (state === "refreshFailed" && items.length > 0)
      CustomSnackBar.showCenterToast(`加载数据失败：${messageOf(error)}`);
  }
}
