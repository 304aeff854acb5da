/*
 * Lays out the home page: tab bar, publishing rows and a pager with the three feeds, under the
 * stale hint and the city picker. All of them work on one `WaterfallController`, which `homeFeed`
 * creates on first use and keeps in `services`. Swiping and tapping both end in `feed.selectTab`,
 * and the pager follows `feed.tab`.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, useEffect } from "react";
import { services } from "../../kernel/ServiceLocator";
import { PublishRows } from "../../posts/publish/PublishRows";
import { lazyPage } from "../../ui/lazyPage";
import { SwipePager } from "../../ui/SwipePager";
import { CityPicker } from "./city/CityPicker";
import { DiscoverTab } from "./discover/DiscoverTab";
import { StaleHint } from "./StaleHint";
import { HOME_TABS, type HomeTab, WaterfallController } from "./WaterfallController";
import styles from "./WaterfallHomePage.module.css";
import { WaterfallTabBar } from "./WaterfallTabBar";

const FollowTab = lazyPage(() => import("./follow/FollowTab"));
const SameCityTab = lazyPage(() => import("./city/SameCityTab"));

/** `fetchNextPages` loads these tabs ahead of time. */
export const sideTabs = [FollowTab, SameCityTab];

/**
 * The order must follow the numbers in `HOME_TABS`, since the pager's index is used directly as a
 * tab. `build` looks up the feed only when a page is drawn, not when this module loads.
 */
const TABS: readonly { key: HomeTab; build: () => ReactNode }[] = [
  { key: HOME_TABS.follow, build: () => <FollowTab feed={homeFeed()} /> },
  { key: HOME_TABS.discover, build: () => <DiscoverTab feed={homeFeed()} /> },
  { key: HOME_TABS.sameCity, build: () => <SameCityTab feed={homeFeed()} /> },
];

export const WaterfallHomePage = observer(() => {
  const feed = homeFeed();
  // Loads the open tab on mount; later tab changes load through `selectTab`.
  useEffect(() => void feed.show(), [feed]);

  return (
    <main className={styles.page}>
      <h1 className={styles.spoken}>首页</h1>
      <WaterfallTabBar feed={feed} />
      <PublishRows />
      <div className={styles.tabs}>
        <SwipePager
          index={feed.tab}
          onIndexChange={(index) => feed.selectTab(index as HomeTab)}
          pages={TABS}
        />
        <StaleHint feed={feed} />
        <CityPicker feed={feed} />
      </div>
    </main>
  );
});

/**
 * Since the controller lives outside React, the tab, city and lists are still there when the page
 * mounts again.
 */
function homeFeed(): WaterfallController {
  const present = services.maybe(WaterfallController);
  if (present) return present;
  const feed = new WaterfallController();
  services.put(WaterfallController, feed);
  return feed;
}
