/*
 * Checks which links `UrlOpen` opens, hands over or refuses, with a stubbed `window` in place of a
 * browser.
 */
import { afterEach, expect, it, vi } from "vitest";
import { CustomSnackBar } from "./CustomSnackBar";
import { UrlOpen } from "./UrlOpen";

/**
 * Shared by the tests. `openTab` sets `opener` to null on this very object, and nothing sets it
 * back.
 */
const tab = { opener: "this page" as string | null };
const open = vi.fn((): typeof tab | null => tab);
const assign = vi.fn();
vi.stubGlobal("window", { open, location: { assign } });

// Forgets earlier calls, without which the refusals below would see those of the first two tests.
afterEach(() => void vi.clearAllMocks());

it("opens web pages in a tab that can't reach back", () => {
  expect(UrlOpen.openUrl("https://example.test/a?b=1")).toBe(true);
  expect(open).toHaveBeenCalledWith("https://example.test/a?b=1", "_blank");
  expect(tab.opener).toBeNull();
});

it("hands payments to their app", () => {
  expect(UrlOpen.openUrl("weixin://pay?id=1")).toBe(true);
  expect(assign).toHaveBeenCalledWith("weixin://pay?id=1");
});

// The URL parser strips the leading space, so the second link still has a refused scheme. `a/b`
// has no scheme and doesn't parse at all.
it.each(["javascript:alert(1)", " javascript:alert(1)", "data:text/html,hi", "file:///a", "a/b"])(
  "refuses %j, and says so",
  (url) => {
    UrlOpen.openUrlWithErrorHandling(url);
    expect(open).not.toHaveBeenCalled();
    expect(assign).not.toHaveBeenCalled();
    expect(CustomSnackBar.toasts.at(-1)?.text).toBe(`无法打开链接: ${url}`);
  },
);

it("notices that the browser blocked the tab", () => {
  open.mockReturnValueOnce(null);
  expect(UrlOpen.openUrl("https://example.test/")).toBe(false);
});
