/*
 * Shows one of five tabs above the bottom bar, building a tab once it has been selected and
 * leaving it mounted but hidden afterwards. The controller's state is read through deferred
 * values, while the bar reads the controller directly. A tap therefore marks the bar in an urgent
 * render, and the tab's content follows in a later one that React can interrupt.
 */
import { observer } from "mobx-react-lite";
import { type ReactElement, useDeferredValue, useEffect } from "react";
import type { HomeVisit } from "../../api/loginPage";
import { homePage } from "../../services/homePage";
import { WaterfallHomePage } from "../../features/feed/WaterfallHomePage";
import { myPage } from "../../features/profile/my/myPage";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { Visit } from "../../kernel/RouteTable";
import { appLifecycle } from "../../platform/appLifecycle";
import { unreadNotices } from "../../services/unreadNotices";
import { lazyPage } from "../../ui/lazyPage";
import { CirclePage, MessagesPage, MyPage } from "../routes/nearPages";
import { TabShellController } from "./TabShellController";
import styles from "./TabShellPage.module.css";
import { BottomNavBar } from "./BottomNavBar";
import { useTabVisits } from "./useTabVisits";

const CreatePage = lazyPage(() => import("../../features/create/CreatePage"));

/**
 * The position in this list is the tab's index, so the order must match the constants in
 * `destinations`. No item of the bar selects index 2, but the arguments of a visit can.
 */
const TABS: readonly ((isActive: boolean, shell: TabShellController) => ReactElement)[] = [
  () => <WaterfallHomePage />,
  (isActive) => <CirclePage isActive={isActive} />,
  () => <CreatePage isTab />,
  () => <MessagesPage />,
  (isActive, shell) => (
    <MyPage
      isActive={isActive}
      visit={myPage.given({ arguments: shell.tabArguments })}
      onFocusChange={shell.hideBottomBar}
    />
  ),
];

export const TabShellPage = observer(({ visit }: { visit: Visit }) => {
  const page = usePage();
  // Without home arguments both values are undefined, and the controller starts on the home tab.
  const controller = usePageController(() => {
    const { selectedIndex, tabArguments } = homePage.given(visit) ?? {};
    return new TabShellController(selectedIndex, tabArguments);
  });

  // The bar shows the tab as selected before a slow phone has drawn what is on it.
  const selectedIndex = useDeferredValue(controller.selectedIndex);
  // Deferred as well, since otherwise a newly opened tab would be built in the urgent render. This
  // works because the controller replaces the array on a change, which gives React a new reference
  // to compare.
  const tabInitialized = useDeferredValue(controller.tabInitialized);
  // Keeps the deferred index, so what a reload restores is the tab that was drawn last.
  useEffect(() => pages.keep(page, { selectedIndex } satisfies HomeVisit), [page, selectedIndex]);
  useTabVisits(controller);
  // Subscribes once per mount; the function that `observe` returns ends the subscription.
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
          {tabInitialized[index] && build(index === selectedIndex, controller)}
        </div>
      ))}
      <BottomNavBar controller={controller} />
    </>
  );
});
