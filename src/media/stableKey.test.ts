/*
 * Checks that addresses which differ only in their signing share a cache key, for pictures and for
 * videos.
 */
import { expect, it } from "vitest";
import { stableCacheKey } from "./stableKey";
import { stableVideoUrlKey } from "./videoUrl";

const PICTURE = "https://media.example/a.jpg";

// `x-oss-process` stays in a picture's key, since a resized copy is another picture. The last row
// shows that repeated keys are sorted by value.
it.each([
  ["?Expires=1&OSSAccessKeyId=b&signature=c", ""],
  ["?SIGNATURE=x&expires=2&ossaccesskeyid=y", ""],
  ["?X-Amz-Date=1&Policy=p&security-token=t#top", ""],
  ["?w=2&a=1&x-oss-process=image/resize,w_300", "?a=1&w=2&x-oss-process=image%2Fresize%2Cw_300"],
  ["?b=z&b=a%20b&expires=1", "?b=a+b&b=z"],
])("gives a picture the same key however its address is signed: %s", (query, rest) => {
  expect(stableCacheKey(` ${PICTURE}${query}`)).toBe(PICTURE + rest);
});

it("uses a text that is no address as its own key", () => {
  expect(stableCacheKey(" pictures/a.jpg?signature=1 ")).toBe("pictures/a.jpg?signature=1");
});

it("gives a video the same key however its address is signed", () => {
  // Unlike a picture's key, a video's key drops `x-oss-process` too, and an address without a
  // scheme gets "https:".
  const plain = "//media.example/短片 1.mp4?t=2";
  const signed = `${plain}&security-token=a&x-oss-process=video/snapshot&Expires=3\n`;
  expect(stableVideoUrlKey(signed)).toBe(stableVideoUrlKey(plain));
  expect(stableVideoUrlKey(plain)).toBe("https://media.example/%E7%9F%AD%E7%89%87%201.mp4?t=2");
});
