/*
 * Holds the state of the home page: the open tab, the three feeds, the filter of the follow tab
 * and the chosen city. The followed and same-city lists get their key and request from functions
 * that read the current filter or city, so those fields have to change before the list is told to
 * turn. Follow changes and a change of person arrive through listeners set up in the constructor.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { type FollowChange, followChanges } from "../../api/follow";
import { session } from "../../api/Session";
import { bestEffort } from "../../kernel/bestEffort";
import { keptCards } from "../../posts/card/keptCards";
import { fetchFollowedUserPostsPage, fetchSameCityPostsPage } from "../../posts/calls/feeds";
import { keepCurrent } from "../../posts/keepCurrent";
import { GStorage } from "../../storage/GStorage";
import { DiscoverFeed } from "./DiscoverFeed";
import { FeedList } from "../../posts/grid/FeedList";
import { dropKeptPosts } from "../../posts/grid/keptPosts";

/**
 * The numbers are also positions: `list` below and the pager on the home page both index with
 * them, so their orders must match.
 */
export const HOME_TABS = { follow: 0, discover: 1, sameCity: 2 } as const;
export type HomeTab = (typeof HOME_TABS)[keyof typeof HOME_TABS];

export interface City {
  readonly adcode: string;
  readonly name: string;
}

const FOLLOW_KEY = "home_followed_feed_v1";
const CITY_KEYS = { adcode: "home_same_city_adcode_v1", name: "home_same_city_name_v1" };
const FIRST_CITY: City = { adcode: "330100", name: "杭州" };

export class WaterfallController {
  tab: HomeTab = HOME_TABS.discover;
  readonly discover = new DiscoverFeed();

  /** The id of the only person whose posts the follow tab shows. Undefined for all followed people. */
  followBloggerFilter: string | undefined = undefined;
  /**
   * The key includes the filter, so each person's posts are kept apart from those of all followed
   * people, which end in "_all".
   */
  readonly followed = new FeedList(() => {
    const userId = this.followBloggerFilter;
    const key = `${FOLLOW_KEY}_${userId ?? "all"}`;
    return { key, fetch: (page) => fetchFollowedUserPostsPage(userId, page) };
  });

  city = storedCity();
  isCityPanelOpen = false;
  /**
   * Each city has its own key: 330100 gives "home_same_city_feed_v1_330100".
   */
  readonly sameCity = new FeedList(() => {
    const { adcode } = this.city;
    const key = `home_same_city_feed_v1_${adcode}`;
    return { key, fetch: (page) => fetchSameCityPostsPage(adcode, page) };
  });

  constructor() {
    makeAutoObservable(this, { city: observableRef });
    keepCurrent(() => [this.followed, ...this.publicLists]);
    followChanges.listen((change) => this.takeFollowChange(change));
    session.onPersonChange(() => this.changePerson());
  }

  get list(): FeedList {
    return [this.followed, this.discover.list, this.sameCity][this.tab]!;
  }

  private get publicLists(): readonly FeedList[] {
    return [...this.discover.loadedLists, this.sameCity];
  }

  selectTab(tab: HomeTab): void {
    this.tab = tab;
    this.isCityPanelOpen = false;
    void this.show();
  }

  async show(): Promise<void> {
    // Discover has its own `show`, which also loads topics and the campaign. For guests the follow
    // tab requests nothing.
    if (this.tab === HOME_TABS.discover) await this.discover.show();
    else if (this.list !== this.followed || session.isAuthenticated) await this.list.show();
  }

  toggleCityPanel(): void {
    this.isCityPanelOpen = !this.isCityPanelOpen;
  }

  /** For a double tap on the home tab. */
  triggerScrollTopRefreshEvent(): void {
    void this.list.refreshFromTop();
  }

  async applyFollowBloggerFilter(userId: string | undefined): Promise<void> {
    // Choosing the same filter again refreshes the list instead of turning to another one.
    if (userId === this.followBloggerFilter) return this.followed.refresh();
    this.followBloggerFilter = userId;
    await this.followed.turn();
  }

  async applySameCitySelection(city: City): Promise<void> {
    if (city.adcode === this.city.adcode) return;
    this.city = city;
    // Storing is best effort: if it fails, the new city still applies for this session.
    bestEffort(GStorage.localCache.put(CITY_KEYS.adcode, city.adcode));
    bestEffort(GStorage.localCache.put(CITY_KEYS.name, city.name));
    await this.sameCity.turn();
  }

  /**
   * Unfollowing the person in the filter returns to all followed people: with filter "7", a change
   * for "7" clears it. With filter "7" and a change for "9", the visible list stays as it is.
   * Without a filter, the list reloads unless it is still new.
   */
  private takeFollowChange({ userId, isFollowed }: FollowChange): void {
    dropKeptPosts(FOLLOW_KEY);
    if (!isFollowed && userId === this.followBloggerFilter)
      void this.applyFollowBloggerFilter(undefined);
    else if (!this.followBloggerFilter && this.followed.posts.state !== "new")
      void this.followed.reload();
  }

  /**
   * The filter belongs to the last person, so it goes first, before the followed list is cleared
   * and `show` loads the open tab again. The public lists are told about the change instead of
   * being cleared here.
   */
  private changePerson(): void {
    this.followBloggerFilter = undefined;
    this.followed.clear();
    keptCards.clear();
    for (const list of this.publicLists) list.changePerson();
    void this.show();
  }
}

/**
 * Takes the stored city only if both the code and the name are there, and otherwise falls back to
 * the first city.
 */
function storedCity(): City {
  const { localCache } = GStorage;
  const adcode = localCache.get(CITY_KEYS.adcode, "");
  const name = localCache.get(CITY_KEYS.name, "");
  return adcode && name ? { adcode, name } : FIRST_CITY;
}
