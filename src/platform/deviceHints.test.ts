/*
 * Checks what is read from user agents of phones and a desktop, with and without a real model
 * name.
 */
import { expect, test } from "vitest";
import { hintsFromUserAgent } from "./deviceHints";

test.each([
  ["(Linux; Android 13; SM-S901B) AppleWebKit/537.36", "Android", "13", "SM-S901B"],
  ["(Linux; Android 12; M2012K11AC Build/SKQ1; wv) AppleWebKit", "Android", "12", "M2012K11AC"],
  ["(Linux; Android 10; K) AppleWebKit/537.36", "Android", "10", ""],
  ["(Android 14; Mobile; rv:140.0) Gecko/140.0", "Android", "14", ""],
  ["(iPhone; CPU iPhone OS 18_5 like Mac OS X)", "iOS", "18.5", "iPhone"],
  ["(X11; Linux x86_64; rv:140.0) Gecko/20100101", "Linux", undefined, undefined],
])("%s", (device, platform, platformVersion, model) => {
  // `toEqual` treats a missing field like an undefined one, which the Linux row relies on.
  expect(hintsFromUserAgent(`Mozilla/5.0 ${device}`)).toEqual({ platform, platformVersion, model });
});
