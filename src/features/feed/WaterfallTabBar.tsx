/*
 * Draws the top bar of the home page with the check-in stamp, the three tabs and the search
 * button. What a tap on a tab does depends on whether that tab is already open. Signed-in people's
 * taps are also queued for analytics.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../api/Session";
import { pages } from "../../kernel/PageStack";
import type { AnalyticsEventName } from "../../api/analytics";
import { analyticsQueue } from "../../services/analytics/analyticsQueue";
import { Icon } from "../../ui/Icon";
import { CheckInStampButton } from "./CheckInStampButton";
import { HOME_TABS, type HomeTab, type WaterfallController } from "./WaterfallController";
import styles from "./WaterfallTabBar.module.css";

/**
 * The `Record` type makes a new tab fail to compile until it has an event.
 */
const EVENTS: Record<HomeTab, AnalyticsEventName> = {
  [HOME_TABS.follow]: "tab_home_tab_follow_click",
  [HOME_TABS.discover]: "tab_home_tab_discover_click",
  [HOME_TABS.sameCity]: "tab_home_tab_city_click",
};

export const WaterfallTabBar = observer(({ feed }: { feed: WaterfallController }) => {
  const { city } = feed;
  const titles: readonly [HomeTab, string][] = [
    [HOME_TABS.follow, "关注"],
    [HOME_TABS.discover, "发现"],
    [HOME_TABS.sameCity, city.name || "同城"],
  ];

  // Another tab gets selected. A tap on the open same-city tab opens or closes the city panel, and
  // on the other two it refreshes from the top. So tapping discover from follow switches, and
  // tapping it again refreshes.
  function tap(tab: HomeTab) {
    countTap(tab, city.name);
    if (tab !== feed.tab) feed.selectTab(tab);
    else if (tab === HOME_TABS.sameCity) feed.toggleCityPanel();
    else void feed.list.refreshFromTop();
  }

  return (
    <header className={styles.bar}>
      <CheckInStampButton />
      <nav className={styles.tabs} aria-label="首页频道">
        {titles.map(([tab, title]) => (
          <button
            key={tab}
            type="button"
            className={styles.tab}
            aria-current={tab === feed.tab || undefined}
            aria-expanded={tab === HOME_TABS.sameCity ? feed.isCityPanelOpen : undefined}
            onClick={() => tap(tab)}
          >
            {title}
          </button>
        ))}
      </nav>
      <button
        type="button"
        className={styles.search}
        aria-label="搜索"
        onClick={() => void pages.open("/search")}
      >
        <Icon name="search" size={22} />
      </button>
    </header>
  );
});

/**
 * Guests aren't counted. The city name goes along only for the same-city tab; the other tabs send
 * an empty one. Swipes don't come through here.
 */
function countTap(tab: HomeTab, cityName: string): void {
  if (!session.isAuthenticated) return;
  const privateParams = { city_name: tab === HOME_TABS.sameCity ? cityName : "" };
  analyticsQueue.add({ eventName: EVENTS[tab], privateParams });
}
