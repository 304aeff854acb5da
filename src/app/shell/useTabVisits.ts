/*
 * Times the visits to the shell's tabs. A visit runs only while the shell is uncovered and the app
 * is resumed.
 */
import { reaction } from "mobx";
import { useEffect } from "react";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { appLifecycle } from "../../platform/appLifecycle";
import { timesOnTabs } from "../../services/analytics/timesOnTabs";
import type { TabShellController } from "./TabShellController";

export function useTabVisits(controller: TabShellController): void {
  const page = usePage();

  useEffect(() => {
    const follow = () => {
      if (pages.isCovered(page) || appLifecycle.state !== "resumed") timesOnTabs.end();
      else timesOnTabs.begin(controller.selectedIndex);
    };
    // Returns a new array each time, so a change in either value runs `follow`. The app's state
    // isn't among them, which is why `follow` also observes the lifecycle.
    const whatShows = () => [controller.selectedIndex, pages.isCovered(page)];
    const stopFollowing = reaction(whatShows, follow, { fireImmediately: true });
    const stopObserving = appLifecycle.observe(follow);
    // Ends the running visit too, or its time would go on after the shell is gone.
    return () => {
      stopFollowing();
      stopObserving();
      timesOnTabs.end();
    };
  }, [controller, page]);
}
