/*
 * Checks how works are grouped by local day and in which order the tiles come out.
 */
import { expect, it, vi } from "vitest";
import { readUserAsset } from "../../api/assets";
import { RecordReader } from "../../kernel/RecordReader";
import { layOutDays } from "./layOutDays";

// Without a fixed zone the days would depend on the machine. In Shanghai, 00:10 on 2 May is still
// 16:10 on 1 May in UTC.
vi.stubEnv("TZ", "Asia/Shanghai");

const madeAt = (time: Date) =>
  readUserAsset(new RecordReader({ id: time.toISOString(), created_at: time.toISOString() }));

it("puts each work below its day in the phone's time zone, the newest day first", () => {
  const times = [
    new Date(2026, 4, 2, 0, 10),
    new Date(2026, 4, 1, 23, 50),
    new Date(2026, 4, 2, 23),
  ];
  const { tiles } = layOutDays(times.map(madeAt), 390, 38);
  // `next` is newer than `late` but expected after it: only days are sorted, and works keep their
  // given order.
  const [late, early, next] = times.map((time) => time.toISOString());
  expect(tiles.map(({ id }) => id)).toEqual(["2026-05-02", late, next, "2026-05-01", early]);
});
