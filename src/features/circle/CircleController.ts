/*
 * Holds the state of the circle: which of two lists is chosen, the one player they share, and the
 * person's own new posts that the server doesn't list yet. Those posts wait in #fresh and get into
 * 最新 in two ways: put straight into the list on screen, or merged into its first page when that is
 * fetched. A change of person empties all of it.
 */
import { makeAutoObservable } from "mobx";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import type { Page } from "../../kernel/PagedList";
import { CircleList } from "../../posts/circle/CircleList";
import { CirclePlayer } from "../../posts/circle/CirclePlayer";
import { getPostById } from "../../posts/calls/postById";
import { getCirclePosts, type PostSorting } from "../../posts/calls/works";
import { keepCurrent } from "../../posts/keepCurrent";
import { lostPosts } from "../../posts/lostPosts";
import { newPosts } from "../../posts/newPosts";
import type { Post } from "../../posts/Post";
import { analyticsQueue } from "../../services/analytics/analyticsQueue";

export const CIRCLE_TABS = [
  { key: "hot", label: "最热" },
  { key: "latest", label: "最新" },
] as const;
export type CircleTab = (typeof CIRCLE_TABS)[number]["key"];

const PAGE_SIZE = 10;
/**
 * For this long, the app itself adds the person's new post to the tab 最新. The server lists it only after a
 * review.
 */
const REVIEW_MS = 60_000;
const NEAR_TOP = 600;

export class CircleController {
  tab: CircleTab = "hot";
  /**
   * Has to stand before lists, because listBy hands this player to both lists while the fields are
   * being set.
   */
  readonly player = new CirclePlayer();
  readonly lists: Readonly<Record<CircleTab, CircleList>> = {
    hot: this.listBy("hot", "tab_circle_hot"),
    latest: this.listBy("published_at desc", "tab_circle_realtime"),
  };

  /** New posts by id. Each is undefined until loaded. */
  readonly #fresh = new Map<string, Post | undefined>();

  constructor() {
    makeAutoObservable(this, { lists: false, player: false }, { autoBind: true });
    keepCurrent(() => Object.values(this.lists));
    newPosts.listen((postId) => bestEffort(this.showNew(postId)));
    // A post lost within its minute must leave #fresh too, or the next first page would bring it
    // back.
    lostPosts.listen((postId) => this.#fresh.delete(postId));
    session.onPersonChange(() => this.changePerson());
  }

  get list(): CircleList {
    return this.lists[this.tab];
  }

  selectTab(tab: CircleTab): void {
    const { label } = CIRCLE_TABS.find(({ key }) => key === tab)!;
    analyticsQueue.add({
      eventName: "tab_circle_tab_click",
      privateParams: { tab_position: label },
    });
    // A tap on the chosen tab sends the list's return signal and retries, without touching the
    // player or the tab. The tap has been counted by then.
    if (tab === this.tab) {
      this.list.returns.send();
      void this.list.retry();
      return;
    }
    // The getter list follows tab, so choose() reaches the new list only after the assignment. The
    // player is cleared before that, as both lists use it.
    this.player.clear();
    this.tab = tab;
    void this.list.choose();
  }

  private listBy(sorting: PostSorting, position: string): CircleList {
    const fetchPage = async (page: number) => {
      const found = await getCirclePosts(sorting, page, PAGE_SIZE);
      // Only page 1 of 最新 gets the new posts. On later pages they would come up again, and 最热 has
      // an order of its own.
      return page === 1 && sorting !== "hot" ? this.withFresh(found) : found;
    };
    return new CircleList(fetchPage, { position }, this.player);
  }

  private async showNew(postId: string): Promise<void> {
    // The id is entered before loading, which keeps its place in the order and lets the check
    // below notice a removal. If loading fails, the value stays undefined and withFresh skips it
    // until the timer removes it.
    this.#fresh.set(postId, undefined);
    setTimeout(() => this.#fresh.delete(postId), REVIEW_MS);
    const post = await getPostById(postId);
    // While the post was loading, the minute may have run out, the post may have been lost or the
    // person may have changed. Each of these removes the id, and the post is dropped.
    if (!this.#fresh.has(postId)) return;
    this.#fresh.set(postId, post);
    const { posts, scrollTop } = this.lists.latest;
    // A list still in state "new" gets the post from withFresh with its first page. At a scrollTop
    // of 600 or more nothing is inserted above what is being read; a first page fetched within the
    // minute still brings it.
    if (posts.state !== "new" && scrollTop < NEAR_TOP) posts.insert(post);
  }

  private withFresh(page: Page<Post>): Page<Post> {
    const isListed = ({ id }: Post) => page.items.some((post) => post.id === id);
    // The map keeps the order in which ids were entered, so it is reversed to put the newest
    // first: A, then B, gives B, A, then the page. Posts the server already lists are left out by
    // id. With two missing posts, a page of 10 comes to 12 items.
    const missing = [...this.#fresh.values()].flatMap((post) =>
      post && !isListed(post) ? post : [],
    );
    return { ...page, items: [...missing.toReversed(), ...page.items] };
  }

  private changePerson(): void {
    this.player.clear();
    // Also stops a showNew that is still loading, since it no longer finds its id.
    this.#fresh.clear();
    for (const { posts } of Object.values(this.lists)) posts.clear();
    void this.list.show();
  }
}
