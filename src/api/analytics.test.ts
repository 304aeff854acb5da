/*
 * Checks event parameters and batches, periods of use, device binding for pushes and the list of
 * provinces against a test server. The sign-in is left to the test that needs one, so the event
 * batches are sent by a guest.
 */
import { afterEach, expect, it } from "vitest";
import {
  endUserActivity,
  resolveEventTrackParams,
  setAnalyticsPublicParams,
  startUserActivity,
  track,
} from "./analytics";
import { getHomeDivisionList } from "./divisions";
import { fetchGetuiConfig, initHome } from "./push";
import { useTestServer } from "./testServer";

const server = useTestServer({ samples: "people" });
// The source of app-wide parameters is shared by the whole module and would otherwise reach into
// the next test.
afterEach(() => setAnalyticsPublicParams(() => ({})));

it("adds the app-wide parameters to each event, unless the event has its own", () => {
  setAnalyticsPublicParams(() => ({ app: "1.0", page: "home" }));
  // `page` is given twice, and the event's "post" must win over the app's "home". The fixed
  // `event_ts` of 5 replaces the clock's time, which makes an exact comparison possible.
  const event = { eventName: "like", publicParams: { page: "post", event_ts: 5 } } as const;
  expect(resolveEventTrackParams(event)).toEqual({
    event_name: "like",
    public_params: { app: "1.0", page: "post", event_ts: 5 },
    private_params: {},
  });
});

it("takes events of guests, in moderate batches", async () => {
  const event = { eventName: "activate" } as const;
  await track([event, event]);
  await expect(track(Array.from({ length: 201 }, () => event))).rejects.toThrow("内容过长");
  // A single event is refused too when its text is this long, so the limit is not only on the
  // number of events.
  const long = { ...event, privateParams: { text: "x".repeat(10_000) } };
  await expect(track([long])).rejects.toThrow("内容过长");
});

it("reports periods of use that belong to the person", async () => {
  await server.signIn(0);
  await startUserActivity("1_2", "2025-01-31 09:05:07");
  await endUserActivity("1_2", "2025-01-31 09:15:00");
  await server.signIn(1);
  // The second person uses the first one's uuid and gets the same answer as for a period that does
  // not exist.
  await expect(endUserActivity("1_2", "2025-01-31 09:20:00")).rejects.toMatchObject({
    status: 404,
  });
});

it("binds the device for pushes, and hands out the push account", async () => {
  await initHome({ geTuiCid: "cid", vendorToken: { vendor: "honor", token: "t" } });
  await expect(initHome({})).rejects.toThrow("提交的内容有误");
  expect(await fetchGetuiConfig()).toMatchObject({ appKey: expect.stringMatching(/^\w{32}$/) });
});

it("lists the provinces with their cities", async () => {
  const provinces = await getHomeDivisionList();
  const zhejiang = provinces.find(({ adcode }) => adcode === "330000");
  expect(zhejiang).toMatchObject({ name: "浙江", level: 1 });
  expect(zhejiang?.cities[0]).toEqual({
    parentAdcode: "330000",
    adcode: "330100",
    name: "杭州",
  });
  const anhui = provinces.find(({ name }) => name === "安徽");
  // A district within this city is called 黄山 too; the code ending in 00 shows that the entry is
  // the city.
  expect(anhui?.cities.find(({ name }) => name === "黄山")?.adcode).toBe("341000");
});
