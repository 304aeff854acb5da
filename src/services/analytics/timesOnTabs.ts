import { session } from "../../api/Session";
import { now } from "../../kernel/clock";
import { AnalyticsEventName } from "./AnalyticsEventName";
import { analyticsQueue } from "./analyticsQueue";

/** The events by the tab's position in the bar. */
const TAB_EVENTS = [
  AnalyticsEventName.tabHomeClick,
  AnalyticsEventName.tabCircleClick,
  undefined,
  AnalyticsEventName.tabMessageClick,
  AnalyticsEventName.tabMineClick,
];

class TimesOnTabs {
  private visit: { tab: number; start: number } | undefined;

  begin(tab: number): void {
    if (this.visit?.tab === tab) return;
    this.end();
    if (session.isAuthenticated) this.visit = { tab, start: now() };
  }

  end(): void {
    const { visit } = this;
    this.visit = undefined;
    const eventName = visit && session.isAuthenticated && TAB_EVENTS[visit.tab];
    if (eventName) report(eventName, visit.start, now());
  }

  reportPublishClick(): void {
    if (session.isAuthenticated) report(AnalyticsEventName.tabPublishClick, 0, 0);
  }
}

function report(eventName: AnalyticsEventName, start: number, end: number): void {
  const publicParams = start > 0 ? { event_ts: start } : {};
  const privateParams = { start_timestamp: start, end_timestamp: end };
  analyticsQueue.add({ eventName, publicParams, privateParams });
}

export const timesOnTabs = new TimesOnTabs();
