/*
 * Checks that the preference store keeps answering correctly when the browser's storage refuses
 * changes or can't be used at all. Changes then live in memory, and must win over what is stored.
 */
import { afterEach, expect, test, vi } from "vitest";
import { preferenceStore } from "./preferenceStore";

function full() {
  throw new DOMException("full", "QuotaExceededError");
}

afterEach(() => vi.unstubAllGlobals());

test("a full store still answers what was last set or removed", () => {
  const stored = new Map([["tier", "1"]]);
  vi.stubGlobal("localStorage", {
    // Reading still works and goes on giving "1", so the later answers can only come from the
    // unsaved changes.
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: full,
    removeItem: full,
  });

  expect(preferenceStore.getText("tier")).toBe("1");
  preferenceStore.set("tier", 2);
  expect(preferenceStore.getText("tier")).toBe("2");
  preferenceStore.remove("tier");
  // The entry is still in `stored`; the remembered removal hides it.
  expect(preferenceStore.getText("tier")).toBeUndefined();
});

test("a blocked store seems empty, and keeps what is set until the page closes", () => {
  vi.stubGlobal("localStorage", undefined);
  expect(preferenceStore.getText("cart")).toBeUndefined();
  preferenceStore.set("cart", "[]");
  expect(preferenceStore.getText("cart")).toBe("[]");
});
