/*
 * Checks how the controller treats taps and start arguments, with the session and the home feed
 * replaced by fakes. Fake timers set the time between taps.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { WaterfallController } from "../../features/feed/WaterfallController";
import { services } from "../../kernel/ServiceLocator";
import { TabShellController } from "./TabShellController";

/**
 * `vi.mock` is moved above the imports, so the object that its factory uses has to be hoisted too.
 */
const session = vi.hoisted(() => ({
  isAuthenticated: true,
  login: vi.fn(),
  onPersonChange: () => {},
}));
vi.mock("../../api/Session", () => ({ session }));
const feed = { triggerScrollTopRefreshEvent: vi.fn() };
services.put(WaterfallController, feed as never);

let shell: TabShellController;
beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  // `clearAllMocks` resets only mock functions, so this plain field is set back by hand after the
  // guest test.
  session.isAuthenticated = true;
  shell = new TabShellController();
});

it("sends a guest to the login page with the tapped tab, and doesn't create that tab's page", () => {
  session.isAuthenticated = false;
  shell.onDestinationSelected(4);
  expect(session.login).toHaveBeenCalledWith({ selectedIndex: 4 });
  expect(shell).toMatchObject({
    selectedIndex: 0,
    tabInitialized: [true, false, false, false, false],
  });
});

// The limit is inclusive: 300 ms counts as a repeat and 301 doesn't. In the last case the tap on
// tab 1 replaces the remembered one, so 100 ms between the home taps isn't enough.
it.each([
  ["two taps within 300 ms", [0, 0], 300, 1],
  ["two taps further apart", [0, 0], 301, 0],
  ["a tap after one on another tab", [0, 1, 0], 50, 0],
])("refreshes the home feed after %s: %j", (_, taps, apart, refreshes) => {
  for (const tab of taps) {
    shell.onDestinationSelected(tab);
    vi.advanceTimersByTime(apart);
  }
  expect(feed.triggerScrollTopRefreshEvent).toHaveBeenCalledTimes(refreshes);
});

it.each([
  [4, 4],
  [5, 0],
  ["4", 0],
])("opens the tab that its arguments name: %j", (wanted, selected) => {
  expect(new TabShellController(wanted).selectedIndex).toBe(selected);
});
