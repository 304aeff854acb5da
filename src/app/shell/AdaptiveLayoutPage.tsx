/*
 * Shows one of five tabs above the bottom bar. The controller holds the selected index and says
 * which tabs may be built; this observer reads both, so a change in either draws the page again.
 * Tabs that aren't selected stay mounted, hidden and inert, and so keep their React state through
 * a switch. The selected index is also kept with the page for a reload.
 */
import { observer } from "mobx-react-lite";
import { lazy, type ReactElement, Suspense, useEffect } from "react";
import { homePage, type HomeVisit } from "../../api/homePage";
import { WaterfallHomePage } from "../../features/feed/WaterfallHomePage";
import { myPage } from "../../features/profile/my/myPage";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { Visit } from "../../kernel/RouteTable";
import { appLifecycle } from "../../platform/appLifecycle";
import { unreadNotices } from "../../services/unreadNotices";
import { LoadingView } from "../../ui/LoadingView";
import { PlainPage } from "../../ui/PlainPage";
import { AdaptiveLayoutController } from "./AdaptiveLayoutController";
import styles from "./AdaptiveLayoutPage.module.css";
import { BottomNavBar } from "./BottomNavBar";
import { useTabVisits } from "./useTabVisits";

/**
 * `lazy` expects a module with a default export, so the named component is wrapped in one. Its
 * code is requested when the tab is first rendered, and `Suspense` shows the loading view until
 * then.
 */
const CirclePage = lazy(async () => ({
  default: (await import("../../features/circle/CirclePage")).CirclePage,
}));
const MessagesPage = lazy(async () => ({
  default: (await import("../../features/messages/MessagesPage")).MessagesPage,
}));
const MyPage = lazy(async () => ({
  default: (await import("../../features/profile/my/MyPage")).MyPage,
}));

/** The tabs' pages, in the order of the bar. */
const TABS: readonly ((isActive: boolean, shell: AdaptiveLayoutController) => ReactElement)[] = [
  () => <WaterfallHomePage />,
  (isActive) => <CirclePage isActive={isActive} />,
  () => <PlainPage title="创作" withoutBack />,
  () => <MessagesPage />,
  (isActive, shell) => (
    <MyPage
      isActive={isActive}
      visit={myPage.given({ arguments: shell.tabArguments })}
      onFocusChange={shell.hideBottomBar}
    />
  ),
];

export const AdaptiveLayoutPage = observer(({ visit }: { visit: Visit }) => {
  const page = usePage();
  // A visit without home arguments falls back to `{}`, so the controller is given undefined for
  // both values.
  const controller = usePageController(() => {
    const { selectedIndex, tabArguments } = homePage.given(visit) ?? {};
    return new AdaptiveLayoutController(selectedIndex, tabArguments);
  });

  const { selectedIndex } = controller;
  // A reload comes back to the same tab.
  useEffect(() => pages.keep(page, { selectedIndex } satisfies HomeVisit), [page, selectedIndex]);
  useTabVisits(controller);
  // The empty dependency list makes this one subscription per mount, and what `observe` returns
  // serves as the cleanup. Unread counts are fetched again when the app comes back to the
  // foreground.
  useEffect(
    () =>
      appLifecycle.observe((state) => {
        if (state === "resumed") void unreadNotices.refresh();
      }),
    [],
  );

  return (
    <>
      {TABS.map((build, index) => (
        <div
          key={index}
          className={styles.tab}
          hidden={index !== selectedIndex}
          inert={index !== selectedIndex}
        >
          <Suspense fallback={<LoadingView />}>
            {controller.tabInitialized[index] && build(index === selectedIndex, controller)}
          </Suspense>
        </div>
      ))}
      <BottomNavBar controller={controller} />
    </>
  );
});
