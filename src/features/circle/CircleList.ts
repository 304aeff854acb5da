import { makeAutoObservable } from "mobx";
import { messageOf } from "../../api/ApiError";
import { Broadcast } from "../../kernel/Broadcast";
import { PagedList } from "../../kernel/PagedList";
import { getPostsByTagNew, type PostOrder } from "../../posts/feeds";
import type { Post } from "../../posts/Post";
import type { CardPlace } from "../../services/analytics/PostCardAnalytics";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

const PAGE_SIZE = 10;

/** The circle's posts in one order. */
export class CircleList {
  readonly posts: PagedList<Post>;
  /** The person asked for newer posts and waits for them. */
  isRefreshing = false;
  /** Tells the view to go to the top. */
  readonly returns = new Broadcast<void>();

  constructor(
    order: PostOrder,
    /** Where its cards are counted. */
    readonly place: CardPlace,
  ) {
    this.posts = new PagedList((page) =>
      getPostsByTagNew({ where: "circle", order }, page, PAGE_SIZE),
    );
    makeAutoObservable(this, { place: false });
  }

  /** For a list that comes into sight: begins it, or goes on with what failed. */
  async show(): Promise<void> {
    if (this.posts.state === "new") await this.posts.refresh();
    else await this.retry();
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

  private endRefresh(): void {
    this.isRefreshing = false;
    const { items, state, error } = this.posts;
    // An empty page says it in its own place.
    if (state === "refreshFailed" && items.length > 0)
      CustomSnackBar.showCenterToast(`加载数据失败：${messageOf(error)}`);
  }
}
