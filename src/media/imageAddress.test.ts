/*
 * Tests which addresses `imageAddress` lets through, and which size of copy it asks for. The stubs
 * fix the screen, its pixel density and the server's address, on which the expected queries
 * depend.
 */
import { expect, it, vi } from "vitest";
import { environment } from "../api/environment";
import { imageAddress } from "./imageAddress";
import { partOfScreen, square } from "./ShownSize";

vi.stubGlobal("devicePixelRatio", 3);
// A phone held sideways. The 1280 expected below lies just above 390 * 3 = 1170, the shorter side
// in pixels.
vi.stubGlobal("screen", { width: 844, height: 390 });
vi.spyOn(environment, "apiRootUrl", "get").mockReturnValue("https://app.example");

it.each([
  [" https://a.example/1.jpg ", "https://a.example/1.jpg"],
  ["HTTP://a.example/1.jpg", "HTTP://a.example/1.jpg"],
  ["blob:https://app.example/1", "blob:https://app.example/1"],
  ["/documents/drafts/1.jpg", undefined],
  ["file:///sdcard/1.jpg", undefined],
  ["javascript:alert(1)", undefined],
  ["data:text/html,hi", undefined],
  ["httpx://a.example", undefined],
  ["  ", undefined],
])("shows %s as %s", (text, address) => {
  expect(imageAddress(text, square(52))).toBe(address);
});

// The copies are slightly larger than what is shown: a face takes 52 * 3 = 156 pixels and gets
// 160.
it.each([
  ["a face", square(52), "?x-oss-process=image/resize,m_mfit,w_160,h_160"],
  ["a picture as wide as the phone", partOfScreen(1), "?x-oss-process=image/resize,w_1280"],
  ["a cover", partOfScreen(1 / 2, 3 / 4), "?x-oss-process=image/resize,m_mfit,w_640,h_800"],
  ["the viewer", "whole", ""],
] as const)("asks for a copy that is sharp for %s", (_, shown, query) => {
  for (const path of ["storage/uploads/made/1.png", "uploads/face"]) {
    const url = `https://app.example/media/${path}`;
    expect(imageAddress(url, shown)).toBe(url + query);
  }
});
