/*
 * Checks that drawn pictures depend on their text and size, and that media files can be fetched in
 * ranges from any origin. All tests share one server without sample data, as they only read.
 */
import { afterAll, expect, it } from "vitest";
import { createServer } from "../createServer";

const app = createServer({ samples: "none" });
afterAll(() => app.close());
const get = (url: string, headers = {}) => app.inject({ url, headers });

it("draws the same picture for the same text, and another for another", async () => {
  const [first, again, other] = await Promise.all(
    ["雨夜", "雨夜", "晴天"].map((text) =>
      get(`/media/art/${encodeURIComponent(text)}.svg?w=300&h=400`),
    ),
  );
  expect(first!.headers["content-type"]).toBe("image/svg+xml");
  expect(first!.body).toContain('width="300" height="400"');
  expect(again!.body).toBe(first!.body);
  expect(other!.body).not.toBe(first!.body);
  expect((await get("/media/art/x.svg?w=100000")).statusCode).toBe(400);
  // The longer side is cut to twice the shorter one: 2 × 16 = 32, so 4096 becomes 32.
  expect((await get("/media/art/x.svg?w=4096&h=16")).body).toContain('width="32" height="16"');
});

it.each([
  ["/media/clips/city.mp4", "video/mp4"],
  ["/media/films/ferry/1.mp4", "video/mp4"],
  ["/media/films/ferry/1/index.m3u8", "application/vnd.apple.mpegurl"],
  ["/media/films/ferry/1/small/0.m4s", "video/iso.segment"],
])("serves %s piece by piece, to pages from anywhere", async (url, type) => {
  const whole = await get(url);
  const piece = await get(url, { range: "bytes=100-199" });
  expect(piece.statusCode).toBe(206);
  expect(piece.headers["content-range"]).toBe(`bytes 100-199/${whole.rawPayload.length}`);
  expect(piece.headers["content-type"]).toBe(type);
  expect(piece.headers["cache-control"]).toContain("max-age");
  expect(piece.headers["access-control-allow-origin"]).toBe("*");
  // A range includes its last byte, while `subarray` stops before its end. Bytes 100-199 are
  // therefore `subarray(100, 200)`, 100 bytes.
  expect(piece.rawPayload).toEqual(whole.rawPayload.subarray(100, 200));
});

it("serves no other files", async () => {
  // The second path climbs out of a served folder towards code in the media folder.
  const wrong = ["clips/none.mp4", "clips/../drawArt.ts"];
  for (const file of wrong)
    expect((await get(`/media/${file}`)).statusCode).toBeGreaterThanOrEqual(400);
});
