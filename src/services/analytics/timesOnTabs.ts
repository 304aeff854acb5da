/*
 * Measures how long a signed-in person stays on each tab and queues one event per visit. `begin`
 * closes the visit before it and opens the next, so at most one is running; `end` closes it
 * without opening another.
 */
import { session } from "../../api/Session";
import { now } from "../../kernel/clock";
import type { AnalyticsEventName } from "../../api/analytics";
import { analyticsQueue } from "./analyticsQueue";

/** The events by the tab's position in the bar. */
const TAB_EVENTS = [
  "bottom_tab_bar_tab_home_click",
  "bottom_tab_bar_tab_circle_click",
  undefined,
  "bottom_tab_bar_tab_message_click",
  "bottom_tab_bar_tab_mine_click",
] as const;

class TimesOnTabs {
  private visit: { tab: number; start: number } | undefined;

  begin(tab: number): void {
    // A tap on the tab already open must not cut its visit in two.
    if (this.visit?.tab === tab) return;
    this.end();
    if (session.isAuthenticated) this.visit = { tab, start: now() };
  }

  end(): void {
    const { visit } = this;
    // Cleared before reporting, so a second `end` in a row reports nothing.
    this.visit = undefined;
    const eventName = visit && session.isAuthenticated && TAB_EVENTS[visit.tab];
    if (eventName) report(eventName, visit.start, now());
  }

  reportPublishClick(): void {
    if (session.isAuthenticated) report("bottom_tab_bar_tab_publish_btn_click", 0, 0);
  }
}

function report(eventName: AnalyticsEventName, start: number, end: number): void {
  // A start of 0, as for the publish click, sets no `event_ts`, so the queue fills in the present
  // time. A visit is dated to its beginning instead.
  const publicParams = start > 0 ? { event_ts: start } : {};
  const privateParams = { start_timestamp: start, end_timestamp: end };
  analyticsQueue.add({ eventName, publicParams, privateParams });
}

export const timesOnTabs = new TimesOnTabs();
