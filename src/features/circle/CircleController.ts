import { makeAutoObservable } from "mobx";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { CircleList } from "../../posts/circle/CircleList";
import { CirclePlayer } from "../../posts/circle/CirclePlayer";
import { getPostById } from "../../posts/calls/postById";
import { getCirclePosts, type PostSorting } from "../../posts/calls/works";
import { keepCurrent } from "../../posts/keepCurrent";
import { newPosts } from "../../posts/newPosts";
import { AnalyticsEventName } from "../../services/analytics/AnalyticsEventName";
import { analyticsQueue } from "../../services/analytics/analyticsQueue";

export const CIRCLE_TABS = [
  { key: "hot", label: "最热" },
  { key: "latest", label: "最新" },
] as const;
export type CircleTab = (typeof CIRCLE_TABS)[number]["key"];

const PAGE_SIZE = 10;

/** The circle's two lists and the player that both share. It lives as long as the app. */
export class CircleController {
  tab: CircleTab = "hot";
  readonly player = new CirclePlayer();
  readonly lists: Readonly<Record<CircleTab, CircleList>> = {
    hot: this.listBy("hot", "tab_circle_hot"),
    latest: this.listBy("published_at desc", "tab_circle_realtime"),
  };

  constructor() {
    makeAutoObservable(this, { lists: false, player: false }, { autoBind: true });
    keepCurrent(() => Object.values(this.lists));
    newPosts.listen((postId) => bestEffort(this.showNew(postId)));
    session.onPersonChange(() => this.changePerson());
  }

  get list(): CircleList {
    return this.lists[this.tab];
  }

  /** Another list is loaded anew; the one on show only goes to its top. */
  selectTab(tab: CircleTab): void {
    const { label } = CIRCLE_TABS.find(({ key }) => key === tab)!;
    analyticsQueue.add({
      eventName: AnalyticsEventName.tabCircleTabClick,
      privateParams: { tab_position: label },
    });
    if (tab === this.tab) {
      this.list.returns.send();
      void this.list.retry();
      return;
    }
    this.player.clear();
    this.tab = tab;
    void this.list.choose();
  }

  private listBy(sorting: PostSorting, position: string): CircleList {
    const fetchPage = (page: number) => getCirclePosts(sorting, page, PAGE_SIZE);
    return new CircleList(fetchPage, { position }, this.player);
  }

  /** Its author looks for it there, and needn't ask for the others. */
  private async showNew(postId: string): Promise<void> {
    const post = await getPostById(postId);
    const { posts } = this.lists.latest;
    if (posts.state !== "new") posts.insert(post);
  }

  /** Nothing of the former person stays. */
  private changePerson(): void {
    this.player.clear();
    for (const { posts } of Object.values(this.lists)) posts.clear();
    void this.list.show();
  }
}
