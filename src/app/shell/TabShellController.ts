/*
 * Holds the state of the tab shell: the selected tab, the tabs opened so far, the arguments for a
 * tab and whether the bar is visible. A tap passes the login check first, then is compared with
 * the previous tap, and only then changes the selection. A second quick tap on the home tab also
 * asks the feed to scroll up and refresh.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { now } from "../../kernel/clock";
import { HOME_TAB } from "../../services/homePage";
import { session } from "../../api/Session";
import { WaterfallController } from "../../features/feed/WaterfallController";
import { bestEffort } from "../../kernel/bestEffort";
import { Scope } from "../../kernel/Scope";
import { services } from "../../kernel/ServiceLocator";
import { unreadNotices } from "../../services/unreadNotices";
import { MESSAGES_TAB, TAB_COUNT } from "./destinations";

const REPEAT_TAP_MS = 300;

export class TabShellController {
  readonly scope = new Scope();
  readonly isKept = true;
  selectedIndex = HOME_TAB;
  tabInitialized = Array.from({ length: TAB_COUNT }, (_, index) => index === HOME_TAB);
  bottomBarVisible = true;
  tabArguments: unknown = undefined;

  #lastTap = { index: -1, time: 0 };

  constructor(wantedIndex?: unknown, tabArguments?: unknown) {
    // Both are tracked by reference, so a change counts only when a new value is assigned; writing
    // into the array in place would go unnoticed.
    makeAutoObservable(this, { tabArguments: observableRef, tabInitialized: observableRef });
    // A value that isn't an index from 0 to 4, such as 5 or "4", is ignored together with its
    // arguments, and the home tab stays selected.
    if (isTabIndex(wantedIndex)) this.showTab(wantedIndex, tabArguments);
  }

  onOpen(): void {
    this.scope.add(services.put(TabShellController, this));
  }

  onDestinationSelected(index: number): void {
    if (index === MESSAGES_TAB) void unreadNotices.refresh();
    // Has to come before `setSelectedIndex`, which marks the tab as initialized. That way the
    // first visit is skipped and only later taps renew the list.
    if (index === MESSAGES_TAB && this.tabInitialized[index]) bestEffort(renewConversations());
    // A guest's tap ends here: it neither selects the tab nor counts as the last tap.
    if (index !== HOME_TAB && !session.isAuthenticated) {
      void session.login({ selectedIndex: index });
      return;
    }

    // Asked for every tab, not just home, because the call also records the tap.
    const repeated = this.isRepeatedTap(index);
    this.setSelectedIndex(index);
    if (repeated && index === HOME_TAB)
      services.maybe(WaterfallController)?.triggerScrollTopRefreshEvent();
  }

  showTab(index: number, tabArguments: unknown): void {
    this.setSelectedIndex(index);
    this.tabArguments = tabArguments;
  }

  setSelectedIndex(index: number): void {
    this.selectedIndex = index;
    this.tabInitialized = this.tabInitialized.with(index, true);
  }

  /**
   * An arrow function, so that it keeps `this` when passed as a callback.
   */
  hideBottomBar = (isHidden: boolean): void => {
    this.bottomBarVisible = !isHidden;
  };

  private isRepeatedTap(index: number): boolean {
    const time = now();
    // Taps on one tab at 1000 and 1300 ms are 300 apart and count as repeated; at 1301 they don't.
    const repeated = this.#lastTap.index === index && time - this.#lastTap.time <= REPEAT_TAP_MS;
    this.#lastTap = { index, time };
    return repeated;
  }
}

async function renewConversations(): Promise<void> {
  const { DmRepositories } = await import("../../chat/DmRepositories");
  await DmRepositories.current?.loadConversations();
}

function isTabIndex(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) < TAB_COUNT;
}
