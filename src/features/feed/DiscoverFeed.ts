/*
 * Holds the state of the discover tab: its topics, the selected one, a post list for each topic
 * opened so far, and the campaign card they share. `show` starts the topics and the card in the
 * background and waits only for the posts. A refresh of any topic's list counts towards the same
 * card.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { bestEffort } from "../../kernel/bestEffort";
import { fetchPostsByTagStream } from "../../posts/calls/feeds";
import { type PostTag, RECOMMENDED_TAG } from "../../posts/PostTag";
import { getTagList } from "../../posts/calls/tags";
import { GStorage } from "../../storage/GStorage";
import { ActivityOffer } from "./ActivityOffer";
import { FeedList } from "../../posts/grid/FeedList";
import { tagListName } from "../../posts/grid/keptPosts";

const TAGS_KEY = "discover_tags_v1";

export class DiscoverFeed {
  /** The topics from the last visit, until the server has answered. */
  tags = withRecommended(GStorage.localCache.get<PostTag[]>(TAGS_KEY, []));
  selectedTag = RECOMMENDED_TAG;
  readonly activity = new ActivityOffer();
  readonly #lists = new Map<number, FeedList>();
  #loading: Promise<void> | undefined;

  constructor() {
    makeAutoObservable(this, { tags: observableRef, selectedTag: observableRef });
  }

  get list(): FeedList {
    return this.listOf(this.selectedTag);
  }

  get loadedLists(): Iterable<FeedList> {
    return this.#lists.values();
  }

  /**
   * Creates a topic's list on first use and returns the same one afterwards, so its posts survive
   * switching topics and the refresh listener is added once per list.
   */
  listOf({ id }: PostTag): FeedList {
    let list = this.#lists.get(id);
    if (!list) {
      const key = tagListName(id);
      // The recommended topic is requested without a tag id.
      const tagId = id === RECOMMENDED_TAG.id ? undefined : id;
      list = new FeedList(() => ({
        key,
        isMixed: true,
        fetch: () => fetchPostsByTagStream(tagId),
      }));
      list.refreshes.listen(() => {
        // Counting comes first and uses the campaign that is already known. The answer to this
        // fetch arrives later, and a visible card waits for the next refresh to take it.
        this.activity.countRefresh();
        void this.activity.fetch();
      });
      this.#lists.set(id, list);
    }
    return list;
  }

  async show(): Promise<void> {
    this.list.showBars();
    void this.loadTags();
    void this.activity.fetch();
    await this.list.show();
  }

  selectTag(tag: PostTag): void {
    this.selectedTag = tag;
    this.list.showBars();
    void this.list.show();
  }

  private loadTags(): Promise<void> {
    // Calls share one request. Its promise stays after a success, so topics load once, while a
    // failure clears it and lets the next `show` try again.
    return (this.#loading ??= getTagList().then(
      (tags) => this.takeTags(tags),
      () => void (this.#loading = undefined),
    ));
  }

  private takeTags(tags: readonly PostTag[]): void {
    this.tags = withRecommended(tags);
    bestEffort(GStorage.localCache.put(TAGS_KEY, tags));
    // The selected topic may be missing from the new ones. Falling back keeps the selection inside
    // `tags`, where `DiscoverTab` looks up its index.
    if (!this.tags.some(({ id }) => id === this.selectedTag.id)) this.selectTag(RECOMMENDED_TAG);
  }
}

/** Puts the recommended topic first, and drops another one with the same name that the server may send. */
function withRecommended(tags: readonly PostTag[]): readonly PostTag[] {
  const others = tags.filter(({ name }) => name.trim() !== RECOMMENDED_TAG.name);
  return [RECOMMENDED_TAG, ...others];
}
