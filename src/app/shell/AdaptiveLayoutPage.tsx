import { observer } from "mobx-react-lite";
import { lazy, type ReactElement, Suspense, useEffect } from "react";
import { homePage } from "../../api/homePage";
import { WaterfallHomePage } from "../../features/feed/WaterfallHomePage";
import { usePageController } from "../../kernel/PageContext";
import type { Visit } from "../../kernel/RouteTable";
import { appLifecycle } from "../../platform/appLifecycle";
import { messageTotalBadge } from "../../services/messageTotalBadge";
import { LoadingView } from "../../ui/LoadingView";
import { PlainPage } from "../../ui/PlainPage";
import { AdaptiveLayoutController } from "./AdaptiveLayoutController";
import styles from "./AdaptiveLayoutPage.module.css";
import { BottomNavBar } from "./BottomNavBar";
import { useTabVisits } from "./useTabVisits";

const CirclePage = lazy(async () => ({
  default: (await import("../../features/circle/CirclePage")).CirclePage,
}));

/** The tabs' pages, in the order of the bar. */
const TABS: readonly ((isActive: boolean) => ReactElement)[] = [
  () => <WaterfallHomePage />,
  (isActive) => <CirclePage isActive={isActive} />,
  () => <PlainPage title="创作" withoutBack />,
  () => <PlainPage title="消息" withoutBack />,
  () => <PlainPage title="我的" withoutBack />,
];

export const AdaptiveLayoutPage = observer(({ visit }: { visit: Visit }) => {
  const controller = usePageController(() => {
    const { selectedIndex, tabArguments } = homePage.given(visit) ?? {};
    return new AdaptiveLayoutController(selectedIndex, tabArguments);
  });

  useTabVisits(controller);
  useEffect(
    () =>
      appLifecycle.observe((state) => {
        if (state === "resumed") void messageTotalBadge.refresh();
      }),
    [],
  );

  return (
    <>
      {TABS.map((build, index) => (
        <div
          key={index}
          className={styles.tab}
          hidden={index !== controller.selectedIndex}
          inert={index !== controller.selectedIndex}
        >
          <Suspense fallback={<LoadingView />}>
            {controller.tabInitialized[index] && build(index === controller.selectedIndex)}
          </Suspense>
        </div>
      ))}
      <BottomNavBar controller={controller} />
    </>
  );
});
