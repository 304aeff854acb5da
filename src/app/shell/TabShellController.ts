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

/** The five tabs: which one shows, and which ones exist already. */
export class TabShellController {
  readonly scope = new Scope();
  /** Files that are picked here go on to the editor. */
  readonly isKept = true;
  selectedIndex = HOME_TAB;
  /** A tab's page is made when it is first shown, and lives on from then. */
  tabInitialized = Array.from({ length: TAB_COUNT }, (_, index) => index === HOME_TAB);
  bottomBarVisible = true;
  /** What the selected tab's page was opened for, as a page's arguments say it. */
  tabArguments: unknown = undefined;

  #lastTap = { index: -1, time: 0 };

  constructor(wantedIndex?: unknown, tabArguments?: unknown) {
    makeAutoObservable(this, { tabArguments: observableRef });
    if (isTabIndex(wantedIndex)) this.showTab(wantedIndex, tabArguments);
  }

  onOpen(): void {
    this.scope.add(services.put(TabShellController, this));
  }

  /** A tap in the bar. */
  onDestinationSelected(index: number): void {
    if (index === MESSAGES_TAB) void unreadNotices.refresh();
    if (index === MESSAGES_TAB && this.tabInitialized[index]) bestEffort(renewConversations());
    if (index !== HOME_TAB && !session.isAuthenticated) {
      // The login page brings the person on to the tab they wanted.
      void session.login({ selectedIndex: index });
      return;
    }

    const repeated = this.isRepeatedTap(index);
    this.setSelectedIndex(index);
    if (repeated && index === HOME_TAB)
      services.maybe(WaterfallController)?.triggerScrollTopRefreshEvent();
  }

  /** Shows a tab for a purpose of its own. */
  showTab(index: number, tabArguments: unknown): void {
    this.setSelectedIndex(index);
    this.tabArguments = tabArguments;
  }

  setSelectedIndex(index: number): void {
    this.selectedIndex = index;
    this.tabInitialized[index] = true;
  }

  /** Makes room for what a tab's page has to show there. */
  hideBottomBar = (isHidden: boolean): void => {
    this.bottomBarVisible = !isHidden;
  };

  private isRepeatedTap(index: number): boolean {
    const time = now();
    const repeated = this.#lastTap.index === index && time - this.#lastTap.time <= REPEAT_TAP_MS;
    this.#lastTap = { index, time };
    return repeated;
  }
}

/** People may have another name or picture by now. */
async function renewConversations(): Promise<void> {
  const { DmRepositories } = await import("../../chat/DmRepositories");
  await DmRepositories.current?.loadConversations();
}

function isTabIndex(value: unknown): value is number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) < TAB_COUNT;
}
