/*
 * Checks that the log stays at a thousand events, with a new `EventLog` on the same store for each
 * one.
 */
import { expect, it } from "vitest";
import { EventLog } from "./EventLog";
import { Fields } from "./Fields";
import { openStore } from "./store";

it("keeps the newest thousand events, also over a restart", () => {
  const store = openStore();
  const keep = (n: number) =>
    new EventLog(store, () => n).keep(new Fields({ event_track_params: { n } }));
  // Events 1001 and 1002 overwrite 1 and 2, so the oldest one left is 3.
  for (let n = 1; n <= 1002; n++) keep(n);

  const times = store.collection<{ id: string; at: number }>("events").all();
  expect(times).toHaveLength(1000);
  expect(Math.min(...times.map(({ at }) => at))).toBe(3);
  store.close();
});
