/*
 * Keeps the state of the signed-in person's own page: the chosen tab and stage, a feed list per
 * source, the selection for deleting and the id of a highlighted work. The "works" tab has no list
 * of its own but shows the one of the current stage. News such as a finished upload or a system
 * message doesn't reload everything. It marks the loaded lists as stale, and a stale list is
 * fetched again once it is shown and nobody is reading it. Changing the tab or stage first drops
 * the selection and the highlight, then looks for such a pending reload.
 */
import { makeAutoObservable, reaction } from "mobx";
import { MESSAGE_TYPES } from "../../../api/MessageApiRecord";
import { Scope } from "../../../kernel/Scope";
import { Selection } from "../../../kernel/Selection";
import { deletePosts } from "../../../posts/calls/deletePosts";
import {
  fetchUserFavoritedPosts,
  fetchUserLikedPosts,
  fetchUserViewHistoryPostsPage,
  getOwnPosts,
} from "../../../posts/calls/works";
import { FeedList, type FeedSource } from "../../../posts/grid/FeedList";
import { type MarkedPost, markedPosts } from "../../../posts/marks/interactions";
import { keepCurrent } from "../../../posts/keepCurrent";
import { lostPosts } from "../../../posts/lostPosts";
import type { Post } from "../../../posts/Post";
import { isPublishing } from "../../../posts/publish/PublishTask";
import { postDrafts } from "../../../saved/postDrafts";
import { ownBalance } from "../../../services/ownBalance";
import { ownProfile } from "../../../services/ownProfile";
import { liveNews } from "../../../services/liveNews";
import { deleteSelected } from "../../../ui/deleteSelected";
import { listNames } from "../../../ui/format/listNames";
import { cardOfDraft } from "./cardOfDraft";
import type { MyVisit } from "./myPage";

export const MY_TABS = ["works", "liked", "favorites", "history"] as const;
export type MyTab = (typeof MY_TABS)[number];

export const STAGES = ["published", "waiting", "refused", "drafts"] as const;
export type Stage = (typeof STAGES)[number];

/**
 * The same number fetches the refused works and picks the stage in `locate`, so both places have
 * to share it.
 */
const REFUSED = 2;

const questionAbout = (works: readonly Post[]) => ({
  title: `确定要删除选中的 ${works.length} 个作品吗？`,
  text: `${listNames(works.map(({ title, description }) => title || description))}\n删除后无法恢复`,
  confirmLabel: "删除",
});

/**
 * The key type demands a source for each stage and each tab except "works", so a new tab or stage
 * doesn't compile until it has one here.
 */
const SOURCES: Record<Exclude<MyTab, "works"> | Stage, FeedSource> = {
  published: { key: "my_works_published_v1", fetch: (page) => getOwnPosts(page, [1]) },
  waiting: { key: "my_works_waiting_v1", fetch: (page) => getOwnPosts(page, [0]) },
  refused: { key: "my_works_refused_v1", fetch: (page) => getOwnPosts(page, [REFUSED]) },
  drafts: {
    // Drafts come from the saved ones in a single page, hence no further page and no `key`.
    fetch: async () => ({ items: postDrafts.latestFirst().map(cardOfDraft), hasMore: false }),
  },
  liked: { key: "my_likes_v1", fetch: (page) => fetchUserLikedPosts(page) },
  favorites: { key: "my_favorites_v1", fetch: (page) => fetchUserFavoritedPosts(page) },
  history: { key: "my_history_v1", fetch: (page) => fetchUserViewHistoryPostsPage(page) },
};

export type ListName = keyof typeof SOURCES;
/**
 * `Object.keys` is typed as `string[]`, so the names need the cast.
 */
const NAMES = Object.keys(SOURCES) as ListName[];

/** Serves one person only: `MyPage` makes a new controller when somebody else signs in. */
export class MyController {
  readonly scope = new Scope();
  readonly lists = Object.fromEntries(
    NAMES.map((name) => [name, new FeedList(() => SOURCES[name])]),
  ) as Readonly<Record<ListName, FeedList>>;

  tab: MyTab = "works";
  stage: Stage = "published";
  readonly selection = new Selection<Post>();
  pointedOutId: string | undefined = undefined;

  /**
   * A set, so that several renewals before a list is shown lead to one reload. MobX doesn't see
   * `#` fields, so changing it redraws nothing.
   */
  readonly #stale = new Set<FeedList>();

  constructor() {
    // `lists` is a plain object, which MobX would otherwise turn into a deep observable. Its
    // entries don't change after construction.
    makeAutoObservable(this, { lists: false });
  }

  onOpen(): void {
    const { scope, lists } = this;
    void this.refreshProfile();
    window.addEventListener("online", () => void this.refreshProfile(), { signal: scope.signal });
    scope.add(markedPosts.listen((marked) => this.takeMark(marked)));
    scope.add(keepCurrent(() => Object.values(lists)));
    // Without this, a post that is gone would still be counted and sent along when the selection
    // is deleted.
    scope.add(lostPosts.listen((postId) => this.selection.drop(postId)));
    // Follows changes to the saved drafts, but leaves a list alone that is still "new".
    scope.add(
      reaction(
        () => postDrafts.latestFirst(),
        () => lists.drafts.posts.state !== "new" && void lists.drafts.reload(),
      ),
    );
    // A system message may say that a review has ended, which moves the work to another list.
    scope.add(
      liveNews.messages.listen(
        ({ messageType }) => messageType === MESSAGE_TYPES.system && this.renew(),
      ),
    );
    // Acts when publishing ends. The start also runs the effect, but with `isBusy` true it does
    // nothing.
    scope.add(reaction(isPublishing, (isBusy) => !isBusy && this.renew()));
    scope.add(() => Object.values(lists).forEach((list) => list.clear()));
  }

  /**
   * With the tab "works" and the stage "refused" this is `lists.refused`. With the tab "liked" it
   * is `lists.liked`, whatever the stage.
   */
  get list(): FeedList {
    return this.lists[this.tab === "works" ? this.stage : this.tab];
  }

  /**
   * Unlike `selectStage`, this has no early return, so choosing the current tab again also ends
   * the selection and drops the highlight.
   */
  selectTab(tab: MyTab): void {
    this.tab = tab;
    this.turnAway();
    this.renewShown();
  }

  selectStage(stage: Stage): void {
    if (stage === this.stage) return;
    this.stage = stage;
    this.turnAway();
    this.renewShown();
  }

  /**
   * If "published" and "liked" are loaded and "published" is shown, that one is reloaded now,
   * while "liked" waits in `#stale` until `selectTab` shows it.
   */
  renew(): void {
    void this.refreshProfile();
    for (const list of Object.values(this.lists))
      if (list.posts.state !== "new") this.#stale.add(list);
    this.renewShown();
  }

  async refresh(): Promise<void> {
    await Promise.all([this.refreshProfile(), this.list.refresh()]);
  }

  async refreshProfile(): Promise<void> {
    await Promise.all([ownProfile.refresh(), ownBalance.refresh()]);
  }

  /**
   * The highlight is set after both selections, because they call `turnAway`, which would clear
   * it. A blank id becomes `undefined`, so no card is marked.
   */
  locate({ postId, reviewState }: NonNullable<MyVisit["publishLocate"]>): void {
    this.selectTab("works");
    this.selectStage(reviewState === REFUSED ? "refused" : "published");
    this.pointedOutId = postId.trim() || undefined;
    const { list } = this;
    // A list in this state has nothing to scroll or replace yet.
    if (list.posts.state === "new") return;
    list.moveTo(0);
    list.returns.send();
    void list.reload();
  }

  turnAway(): void {
    this.selection.end();
    this.pointedOutId = undefined;
  }

  /**
   * Inside the method the bare name `deleteSelected` means the imported function, which calls back
   * with the chosen works. Drafts are removed from `postDrafts` one after another, other works in
   * a single call.
   */
  deleteSelected(): Promise<void> {
    return deleteSelected(this.selection, questionAbout, async (works, once) => {
      const ids = works.map(({ id }) => id);
      if (this.stage === "drafts") for (const id of ids) await postDrafts.delete(id, once);
      else await deletePosts(ids, once);
      // Reached only if the deletion didn't throw.
      void this.refreshProfile();
    });
  }

  private renewShown(): void {
    const { list } = this;
    // The order matters: while the list is being read it stays in `#stale` for a later try.
    // `delete` returns true only for a list that was waiting, so each mark causes one reload.
    if (!list.isBeingRead() && this.#stale.delete(list)) void list.reload();
  }

  /** Leaves a post in its list if the mark is taken back, so that a mistaken tap can be undone. */
  private takeMark({ post, mark, isOn }: MarkedPost): void {
    const { posts } = this.lists[mark === "LIKE" ? "liked" : "favorites"];
    const isThere = posts.items.some(({ id }) => id === post.id);
    // Liking, unliking and liking again leaves one entry, because the post was never taken out and
    // `isThere` stops a second insertion.
    if (isOn && !isThere && posts.state !== "new") posts.insert(post);
  }
}
