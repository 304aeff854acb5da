import { expect, it } from "vitest";
import { imageAddress } from "./imageAddress";
import { defaultCache, templateCache } from "./imageCaches";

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
  expect(imageAddress(text, defaultCache)).toBe(address);
});

it("tells the worker of another cache, and the server nothing", () => {
  const address = new URL(imageAddress("https://a.example/1.jpg?w=2", templateCache)!);
  expect(address.pathname + address.search).toBe("/1.jpg?w=2");
  expect(address.hash).toBe(templateCache.mark);
});
