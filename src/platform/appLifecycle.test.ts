import { expect, test, vi } from "vitest";

test("a page goes to the background, returns, and closes without a second pause", async () => {
  const page = Object.assign(new EventTarget(), { visibilityState: "visible" });
  const window = new EventTarget();
  vi.stubGlobal("document", page);
  vi.stubGlobal("window", window);
  const { appLifecycle } = await import("./appLifecycle");
  const states: string[] = [];
  appLifecycle.observe((state) => states.push(state));

  function turn(visibilityState: string) {
    page.visibilityState = visibilityState;
    page.dispatchEvent(new Event("visibilitychange"));
  }
  window.dispatchEvent(new Event("pageshow"));
  turn("hidden");
  turn("visible");
  window.dispatchEvent(new Event("pagehide"));
  turn("hidden");

  expect(states).toEqual(["paused", "resumed", "detached"]);
});
