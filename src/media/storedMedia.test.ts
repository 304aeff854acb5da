/*
 * Checks how `storedMedia` rewrites addresses for playing, for first frames and for small copies,
 * and which ones it must leave alone. The label "oss-north" alone makes a host count as storage,
 * whatever domain is configured.
 */
import { describe, expect, it, vi } from "vitest";
import { environment } from "../api/environment";
import { storedMedia } from "./storedMedia";

const STORED = "https://films.oss-north.example/a";
const INLINE = "response-content-disposition=inline";
/**
 * Commas and slashes are escaped because the query is written by `URLSearchParams`.
 */
const FRAME = "x-oss-process=video%2Fsnapshot%2Ct_0%2Cf_jpg%2Cw_400%2Ch_0%2Cm_fast";

describe("smartOptimizeVideoUrl", () => {
  it.each([
    [`${STORED}.M3U8`, `${STORED}.M3U8?response-content-type=application%2Fx-mpegURL&${INLINE}`],
    [
      `${STORED}.mp4?expires=1`,
      `${STORED}.mp4?expires=1&response-content-type=video%2Fmp4&${INLINE}`,
    ],
    [`${STORED}.mp4?response-content-type=x`, `${STORED}.mp4?response-content-type=x&${INLINE}`],
  ])("asks the storage to let the browser play a video: %s", (url, expected) => {
    expect(storedMedia.smartOptimizeVideoUrl(url)).toBe(expected);
    // A second pass changes nothing, since values already in the address win over the added ones.
    expect(storedMedia.smartOptimizeVideoUrl(expected)).toBe(expected);
  });

  // In order: a signed address, whose query must stay as it was signed, the product's own bucket,
  // a label that merely contains "oss", and two texts that don't parse.
  it.each([
    `${STORED}.mp4?Expires=1&OSSAccessKeyId=b&Signature=c`,
    "https://nimbo-media.oss-north.example/a.mp4",
    "https://moss-garden.example/a.mp4",
    "a.mp4",
    "",
  ])("doesn't change %s", (url) => {
    expect(storedMedia.smartOptimizeVideoUrl(url)).toBe(url);
  });
});

// The product's bucket gets a frame but no playback parameters. The last host has no label that
// starts with "oss", so it counts only as part of the web domain.
it.each([
  [`${STORED}.mp4?Signature=c`, undefined],
  ["https://elsewhere.example/a.mp4", undefined],
  [
    "https://nimbo-media.oss-north.example/a.mp4",
    `https://nimbo-media.oss-north.example/a.mp4?${FRAME}`,
  ],
  ["https://my-oss.nimbo.example/a.mp4", `https://my-oss.nimbo.example/a.mp4?${FRAME}`],
])("shows the first frame of %s as %s", (url, expected) => {
  expect(storedMedia.ossVideoSnapshotUrl(url)).toBe(expected);
});

it("removes spaces and invisible characters from a pasted address", () => {
  expect(storedMedia.normalizePlaybackUrl(" //a.example/my film%20 2.mp4\u200B\n")).toBe(
    "https://a.example/my%20film%20%202.mp4",
  );
});

// 160 wide at a pixel ratio of 3 makes 480, already a multiple of the step. An address that has a
// query stays as it is.
it.each([
  ["/media/storage/uploads/made/1.jpg", "?x-oss-process=image/resize,w_480"],
  ["/media/pictures/1.jpg", ""],
  ["/media/storage/uploads/made/1.jpg?v=2", ""],
])("asks the local storage for small copies: %s", (path, query) => {
  vi.spyOn(environment, "apiRootUrl", "get").mockReturnValue("https://app.example");
  vi.stubGlobal("devicePixelRatio", 3);
  const url = `https://app.example${path}`;
  expect(storedMedia.thumbnailUrl(url, { width: 160 })).toBe(url + query);
});
