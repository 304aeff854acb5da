/*
 * Loads templates for a signed-in person and splits them into titled sections for a page to draw.
 * Opening starts the feed, each fetched page also brings groups, and the sections are computed
 * from the loaded posts and those groups. Since they are computed, they follow both a new page and
 * a change of person.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { session } from "../../api/Session";
import { Scope } from "../../kernel/Scope";
import { getPostsTemplateList } from "../../posts/calls/templates";
import { FeedList } from "../../posts/grid/FeedList";
import { keepCurrent } from "../../posts/keepCurrent";
import type { Post, PostContentType } from "../../posts/Post";

interface Section {
  readonly title: string;
  readonly posts: readonly Post[];
}

/**
 * The order here is the order of the sections when the service sends no groups. Kinds that aren't
 * listed fall under OTHERS.
 */
const KIND_TITLES: Partial<Record<PostContentType, string>> = {
  IMAGE_SET: "图片模板",
  VIDEO: "视频模板",
};
/**
 * Titles by position: the first group gets the first one, the second group the second.
 */
const GROUP_TITLES = ["财源广进", "恭喜发财"];
const OTHERS = "热门合拍";

export class TemplateSections {
  readonly scope = new Scope();
  /**
   * The arrow puts off the use of `fetch` until the feed asks for a page, after construction is
   * over.
   */
  readonly #list = new FeedList(() => ({ fetch: (page) => this.fetch(page) }));
  private groups: readonly (readonly Post[])[] = [];

  constructor() {
    // Only the reference to the groups is observed, so they must be replaced, not changed in
    // place. The type argument is needed because `groups` is private.
    makeAutoObservable<this, "groups">(this, { groups: observableRef });
  }

  onOpen(): void {
    const { posts } = this.#list;
    // A guest gets an empty feed instead of a call. The same step runs now and again after each
    // change of person.
    const begin = () => void (session.isAuthenticated ? posts.restart() : posts.clear());
    begin();
    this.scope.add(session.onPersonChange(begin));
    this.scope.add(keepCurrent(() => [this.#list]));
  }

  get isLoading(): boolean {
    return this.#list.posts.isLoading;
  }

  get sections(): readonly Section[] {
    return sectionsOf(this.#list.posts.items, this.groups);
  }

  private async fetch(page: number) {
    const found = await getPostsTemplateList(page);
    // An async method leaves its MobX action at the first await, so the assignment goes through a
    // method that is an action itself.
    this.takeGroups(found.groups);
    return found;
  }

  private takeGroups(groups: readonly (readonly Post[])[]): void {
    this.groups = groups;
  }
}

function sectionsOf(
  posts: readonly Post[],
  groups: readonly (readonly Post[])[],
): readonly Section[] {
  // With three groups, the third has no fixed title and takes its first post's title, or OTHERS if
  // that is empty. Posts come from the feed, in the feed's order; the groups only decide by id
  // which ones belong.
  const grouped = groups.map((group, index) => ({
    title: GROUP_TITLES[index] ?? (group[0]?.title || OTHERS),
    posts: posts.filter((post) => group.some(({ id }) => id === post.id)),
  }));
  const byKind = [...Object.values(KIND_TITLES), OTHERS].map((title) => ({
    title,
    posts: posts.filter(({ contentType }) => (KIND_TITLES[contentType] ?? OTHERS) === title),
  }));
  // Groups win over kinds as soon as there is one. Sections without posts are left out, so a title
  // never stands alone.
  return (groups.length > 0 ? grouped : byKind).filter((section) => section.posts.length > 0);
}
