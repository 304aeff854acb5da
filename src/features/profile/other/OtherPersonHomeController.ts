/*
 * Keeps the state of another person's page: the profile, the works and the actions to chat, share,
 * report or block. Profile and works are fetched independently, but works without an author's name
 * wait until the profile has arrived or failed. `onOpen` starts the first load and subscribes to
 * lost posts, marks and a change of the signed-in person. A newer profile can in turn reload the
 * works, if the number of posts has changed.
 */
import { makeAutoObservable, observableRef, reaction, when } from "mobx";
import { follows } from "../../../api/follow";
import type { KnownPerson } from "../../../api/Person";
import { session } from "../../../api/Session";
import { getUserInfoAll, type UserProfile } from "../../../api/users";
import type { PageEntry } from "../../../kernel/PageEntry";
import { pages } from "../../../kernel/PageStack";
import type { Page } from "../../../kernel/PagedList";
import { Scope } from "../../../kernel/Scope";
import { blockPerson } from "../../../posts/people/blockPerson";
import { withAuthor } from "../../../posts/people/withAuthor";
import { getPostsOf } from "../../../posts/calls/works";
import { FeedList } from "../../../posts/grid/FeedList";
import { markedPosts } from "../../../posts/marks/interactions";
import { keepCurrent } from "../../../posts/keepCurrent";
import { lostPosts } from "../../../posts/lostPosts";
import type { Post } from "../../../posts/Post";
import { ReportReasonSheet } from "../../../posts/share/ReportReasonSheet";
import { chatPage } from "../../../services/chatPage";
import { CustomSnackBar } from "../../../ui/CustomSnackBar";
import { shareProfile } from "../frame/shareProfile";

const BLOCK_QUESTION = {
  text: "拉黑后将不再看到该用户发布的内容，是否确认？",
  confirmLabel: "确认",
};

export class OtherPersonHomeController {
  readonly scope = new Scope();
  readonly works = new FeedList(() => ({ fetch: (page) => this.fetchWorks(page) }));
  profile: UserProfile | undefined = undefined;
  failure: unknown = undefined;
  /**
   * Number of the latest profile request, by which `load` recognizes outdated answers.
   */
  #request = 0;

  constructor(
    private readonly page: PageEntry,
    readonly userId: string,
    readonly known?: KnownPerson,
  ) {
    // `page` is private, so TypeScript accepts it among the overrides only when it is named as a
    // type argument. Profile and failure are replaced as a whole and not changed in place.
    makeAutoObservable<this, "page">(this, {
      page: false,
      profile: observableRef,
      failure: observableRef,
    });
  }

  onOpen(): void {
    const { scope, works, userId } = this;
    void this.load();
    // Must come before `keepCurrent`, which removes the lost post from the works.
    scope.add(lostPosts.listen((postId) => this.loseWork(postId)));
    scope.add(keepCurrent(() => [works]));
    // A mark on one of this person's posts can change the counts in the profile, so that is loaded
    // again.
    scope.add(markedPosts.listen(({ post }) => post.userId === userId && void this.load()));
    scope.add(session.onPersonChange(() => void this.refresh()));
    // Reacts only to the first of several errors in a row.
    scope.add(
      reaction(
        () => works.posts.error !== undefined,
        () => this.tellOfMissingWorks(),
      ),
    );
  }

  /**
   * Takes the best that is known so far: the loaded profile, what the opener passed along, or the
   * bare id. It can therefore be used before anything is loaded.
   */
  get person(): KnownPerson {
    return this.profile ?? this.known ?? { id: this.userId };
  }

  /**
   * Comes from the shared `follows` and not from the profile, so a follow made elsewhere in the
   * app shows here too.
   */
  get isFollowed(): boolean {
    return follows.isOn(this.userId);
  }

  /**
   * Passes the profile's count together with whether that profile already said "followed", so that
   * `follows` can tell if one's own follow is included.
   */
  get fansCount(): number {
    const { isFollowed = false, fansCount = 0 } = this.profile ?? {};
    return follows.count(this.userId, isFollowed, fansCount);
  }

  /**
   * If request 1 answers after request 2 has started, 1 no longer equals `#request` and its result
   * is dropped. Failures are held to the same rule, so an old error can't follow a newer profile.
   */
  async load(): Promise<void> {
    const request = ++this.#request;
    try {
      const profile = await getUserInfoAll(this.userId);
      if (request === this.#request) this.take(profile);
    } catch (error) {
      if (request === this.#request) this.fail(error);
    }
  }

  async refresh(): Promise<void> {
    await Promise.all([this.load(), this.works.refresh()]);
  }

  /** If the page was opened from the chat with this person, goes back to it. */
  async chat(): Promise<void> {
    const { page } = this;
    if (!(await session.login())) return;
    const { name, avatarUrl: avatar } = this.person;
    const visit = { peerId: this.userId, name, avatar };
    // For the lowest page the index is -1, which gives `undefined`, and the chat is opened as
    // usual.
    const below = pages.entries[pages.entries.indexOf(page) - 1];
    // Removing this page uncovers the chat that is already below, instead of stacking a second one
    // on top.
    if (below?.location === chatPage.to(visit).location) pages.remove(page);
    else void chatPage.open(visit);
  }

  async share(): Promise<void> {
    await shareProfile(this.person, [
      { label: "举报", icon: "report", take: () => this.report() },
      { label: "拉黑", icon: "block", attempt: () => blockPerson(this.userId, BLOCK_QUESTION) },
    ]);
  }

  private report(): void {
    if (!session.requireLogin()) return;
    // Takes the first loaded work, since a report here concerns a post and not the person. Without
    // any work there is nothing to report.
    const [latest] = this.works.posts.items;
    if (!latest)
      return CustomSnackBar.showCenterToast("该用户暂无作品，暂无法通过作品举报，您可联系客服反馈");
    const note = `举报的是对方最新发布的作品“${titled(latest).title}”，提交后会为你隐藏`;
    void ReportReasonSheet.show(latest.id, note);
  }

  private tellOfMissingWorks(): void {
    // Tells only of a failed further page, and only while this page is on top, so no notice
    // appears over another page.
    if (this.works.posts.state === "loadMoreFailed" && pages.topPage === this.page)
      CustomSnackBar.showNotice("提示", "加载更多失败，请稍后重试");
  }

  /**
   * If a name is missing, this doesn't finish before `load` has brought a profile or a failure, so
   * somebody has to call `load` as well. With a profile already there, the wait ends at once.
   */
  private async fetchWorks(page: number): Promise<Page<Post>> {
    const works = await getPostsOf(this.userId, page);
    // Some servers name the author only in the profile.
    if (works.items.some(({ author }) => !author.name))
      await when(() => (this.profile ?? this.failure) !== undefined);
    // `person` is read after the wait, so the works get the name from the profile that has just
    // arrived.
    return { ...works, items: works.items.map((post) => withAuthor(post, this.person)) };
  }

  private take(profile: UserProfile): void {
    const { works, profile: former } = this;
    // Some servers don't say whether the person is followed, but count that follow among the fans.
    this.profile = { ...profile, isFollowed: profile.isFollowed ?? this.isFollowed };
    this.failure = undefined;
    // The first profile has no former one to compare with, so it doesn't reload works that are
    // being fetched anyway.
    const haveWorksChanged = former && former.postCount !== profile.postCount;
    if (haveWorksChanged && !works.isBeingRead()) void works.reload();
  }

  /**
   * Lowers the count along with the list. If it goes from 12 to 11 here and the next profile also
   * says 11, `take` sees no change and doesn't reload the works.
   */
  private loseWork(postId: string): void {
    const { profile, works } = this;
    if (!profile || !works.posts.items.some(({ id }) => id === postId)) return;
    this.profile = { ...profile, postCount: profile.postCount - 1 };
  }

  /**
   * Keeps a profile loaded earlier, so a failed refresh doesn't empty the page. Setting the
   * failure also releases a waiting `fetchWorks`.
   */
  private fail(failure: unknown): void {
    this.failure = failure;
  }
}

/** Titles an untitled post with its text. Only for cards, since the post's page shows that text anyway. */
export function titled(post: Post): Post {
  // A title of spaces counts as none. Long articles are returned as they are, even without a
  // title.
  if (post.isLongArticle || post.title.trim()) return post;
  return { ...post, title: post.description.trim() || "未命名作品" };
}
