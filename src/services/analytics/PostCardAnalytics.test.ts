/*
 * Checks that card events are counted once per session of a list, gathered in a batch, and dropped
 * without consent. The real queue runs here under fake timers; only the setting and the sending
 * are mocked.
 */
import { beforeEach, expect, it, vi } from "vitest";
import { track } from "../../api/analytics";
import { AnalyticsVideoBoxCard, tabHomeCity } from "./PostCardAnalytics";

/**
 * Hoisted because Vitest moves `vi.mock` above the imports. The mock reads the object on each
 * call, so a test can change the consent midway.
 */
const settings = vi.hoisted(() => ({ consent: true }));
vi.mock("../../storage/settings", () => ({ readSetting: () => settings.consent }));
vi.mock("../../api/analytics", () => ({ track: vi.fn(async () => {}) }));

const POST = { id: "5", title: "海边", contentType: "video" } as const;
const CITY = { position: tabHomeCity("330100"), cityName: "杭州" };

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(track).mockClear();
  // The card object lives as long as the module, so posts seen in one test would otherwise count
  // as seen in the next.
  AnalyticsVideoBoxCard.clearExposeSession(CITY.position);
});

it("counts a post once per session of its list, and sends events in one batch", () => {
  AnalyticsVideoBoxCard.trackExpose(POST, CITY);
  AnalyticsVideoBoxCard.trackExpose(POST, CITY);
  AnalyticsVideoBoxCard.clearExposeSession(CITY.position);
  AnalyticsVideoBoxCard.trackExpose(POST, CITY);
  vi.runAllTimers();
  expect(track).toHaveBeenCalledTimes(1);
  const [events] = vi.mocked(track).mock.calls[0]!;
  // Three exposures give two events: the second is a repeat, the third comes after the session was
  // cleared.
  expect(events).toHaveLength(2);
  expect(events[0]).toMatchObject({
    eventName: "video_box_card_expose",
    privateParams: { post_id: "5", card_position: "tab_home_city_330100", city_name: "杭州" },
  });
});

it("drops events without the consent, and doesn't send them later", () => {
  settings.consent = false;
  AnalyticsVideoBoxCard.trackClick(POST, CITY);
  settings.consent = true;
  vi.runAllTimers();
  expect(track).not.toHaveBeenCalled();
});
