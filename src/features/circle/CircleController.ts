import { makeAutoObservable } from "mobx";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import type { Destination } from "../../kernel/Destination";
import { changedPosts } from "../../posts/changedPosts";
import { lostPeople } from "../../posts/lostPeople";
import { lostPosts } from "../../posts/lostPosts";
import {
  type CommentsVisit,
  dramaPage,
  postPage,
  type PostVisit,
  type WatchedVideo,
} from "../../posts/openPost";
import type { Post } from "../../posts/Post";
import { getPostById } from "../../posts/postById";
import { AnalyticsEventName } from "../../services/analytics/AnalyticsEventName";
import { analyticsQueue } from "../../services/analytics/analyticsQueue";
import { CircleList } from "./CircleList";
import { CirclePlayer } from "./CirclePlayer";

export const CIRCLE_TABS = [
  { key: "hot", label: "最热" },
  { key: "latest", label: "最新" },
] as const;
export type CircleTab = (typeof CIRCLE_TABS)[number]["key"];

/** The circle's two lists and the player that both share. It lives as long as the app. */
export class CircleController {
  tab: CircleTab = "hot";
  readonly lists: Readonly<Record<CircleTab, CircleList>> = {
    hot: new CircleList("hot", { position: "tab_circle_hot" }),
    latest: new CircleList("published_at desc", { position: "tab_circle_realtime" }),
  };
  readonly player = new CirclePlayer();

  constructor() {
    makeAutoObservable(this, { lists: false, player: false }, { autoBind: true });
    lostPosts.listen((postId) => this.removeWhere(({ id }) => id === postId));
    lostPeople.listen((personId) => this.removeWhere(({ userId }) => userId === personId));
    changedPosts.listen((postId) => bestEffort(this.renew(postId)));
    session.onPersonChange(() => this.changePerson());
    window.addEventListener("online", () => void this.list.retry());
  }

  get list(): CircleList {
    return this.lists[this.tab];
  }

  /** Each list stays where it was left. The one on show goes to its top. */
  selectTab(tab: CircleTab): void {
    const { label } = CIRCLE_TABS.find(({ key }) => key === tab)!;
    analyticsQueue.add({
      eventName: AnalyticsEventName.tabCircleTabClick,
      privateParams: { tab_position: label },
    });
    if (tab === this.tab) this.list.returns.send();
    this.tab = tab;
    void this.list.show();
  }

  /** Opens the post's page, at its comments if that is wanted. */
  openPost(post: Post, comments?: CommentsVisit): Promise<void> {
    return this.goTo(postPage, { post, ...(comments && { comments }) });
  }

  /** A tap on a video leads to the video feed, which goes on through the list. */
  openVideo(post: Post): Promise<void> {
    return this.goTo(dramaPage, { post, sequel: { kind: "list", posts: this.list.posts } });
  }

  /** The video goes on in the other page, and here again from where it was left there. */
  private async goTo<Visit extends PostVisit>(
    page: Destination<Visit>,
    visit: Visit,
  ): Promise<void> {
    const { list, player } = this;
    const { post } = visit;
    const watched = await page.open<WatchedVideo>({
      ...visit,
      place: list.place,
      isFromCircle: true,
      resumeAt: player.positionOf(post.id),
    });
    if (!watched) return;
    player.goOnFrom(watched);
    // Unless it was deleted there, or its author blocked.
    player.show(list.posts.items.find(({ id }) => id === post.id));
  }

  private removeWhere(isGone: (post: Post) => boolean): void {
    for (const list of Object.values(this.lists)) list.removeWhere(isGone);
  }

  /** Gets the counts of a post that changed. */
  private async renew(postId: string): Promise<void> {
    const holders = Object.values(this.lists).filter(({ posts }) =>
      posts.items.some(({ id }) => id === postId),
    );
    if (holders.length === 0) return;
    const post = await getPostById(postId);
    for (const { posts } of holders) posts.update(postId, () => post);
  }

  /** Nothing of the former person stays. */
  private changePerson(): void {
    this.player.clear();
    for (const { posts } of Object.values(this.lists)) posts.clear();
    void this.list.show();
  }
}
