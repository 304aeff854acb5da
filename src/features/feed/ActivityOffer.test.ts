/*
 * Checks when `ActivityOffer` fetches, shows, hides and replaces the campaign card. The server
 * call is mocked and the clock is faked, so refreshes and retries run without real waiting. Each
 * test builds its own offer after the shared setup has emptied the cache, accepted the terms and
 * made the mock answer with campaign "1".
 */
import "fake-indexeddb/auto";
import { beforeAll, beforeEach, expect, it, vi } from "vitest";
import { getActivityList } from "../../api/messages";
import { GStorage } from "../../storage/GStorage";
import { writeSetting } from "../../storage/settings";
import { ActivityOffer } from "./ActivityOffer";

// Vitest hoists this call above the imports, so `ActivityOffer` gets the mocked call as well.
vi.mock("../../api/messages", () => ({ getActivityList: vi.fn() }));
const campaign = (id: string, url = "https://nimbo.test/spring") => [
  { id, title: "春日短剧周", details: "", url, backgroundImageUrl: "" },
];

beforeAll(() => GStorage.init());
beforeEach(() => {
  vi.useFakeTimers();
  void GStorage.localCache.clear();
  void writeSetting("privacyAccepted", true);
  // The reset also drops call counts and queued one-time answers, which the exact call counts
  // below depend on.
  vi.mocked(getActivityList).mockReset().mockResolvedValue(campaign("1"));
});

it("asks for nothing before the person has agreed to the terms", async () => {
  void writeSetting("privacyAccepted", false);
  const offer = new ActivityOffer();
  await offer.fetch();
  expect(getActivityList).not.toHaveBeenCalled();

  void writeSetting("privacyAccepted", true);
  // Nobody calls `fetch` here: the offer watches the setting. Advancing by 0 ms lets the pending
  // promises settle.
  await vi.advanceTimersByTimeAsync(0);
  expect(offer.shown?.id).toBe("1");
});

it("shows a closed card again after two refreshes, or with a new campaign", async () => {
  const offer = new ActivityOffer();
  await offer.fetch();
  offer.hide();
  offer.countRefresh();
  await offer.fetch();
  expect(offer.shown).toBeUndefined();
  offer.countRefresh();
  expect(offer.shown?.id).toBe("1");

  offer.hide();
  // A different id brings the card back at once, although no refresh was counted since it was
  // closed.
  vi.mocked(getActivityList).mockResolvedValue(campaign("2"));
  await offer.fetch();
  expect(offer.shown?.id).toBe("2");
});

it("keeps the card on the screen until the next refresh", async () => {
  const offer = new ActivityOffer();
  await offer.fetch();
  const { shown } = offer;
  expect(shown).toBeDefined();
  vi.mocked(getActivityList).mockResolvedValue([]);
  await offer.fetch();
  // The empty answer is only remembered while the card is visible; `countRefresh` then applies it.
  expect(offer.shown).toBe(shown);
  offer.countRefresh();
  expect(offer.shown).toBeUndefined();
});

it("retries at growing intervals after a failure, and shows no campaign without a page", async () => {
  // The two one-time failures are used up before the lasting answer set on the next line. Retries
  // follow after 1 and then 2 seconds, which makes three calls in total.
  vi.mocked(getActivityList).mockRejectedValueOnce(new Error()).mockRejectedValueOnce(new Error());
  vi.mocked(getActivityList).mockResolvedValue(campaign("1", ""));
  const offer = new ActivityOffer();
  await offer.fetch();
  await vi.advanceTimersByTimeAsync(1000);
  expect(getActivityList).toHaveBeenCalledTimes(2);
  await vi.advanceTimersByTimeAsync(2000);
  expect(getActivityList).toHaveBeenCalledTimes(3);
  expect(offer.shown).toBeUndefined();
});
