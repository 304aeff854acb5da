/*
 * Sends fake page events to two bare event targets and records which states an observer hears.
 */
import { expect, test, vi } from "vitest";

test("reports pause, return and closing once each, and reloads a closed page that is shown again", async () => {
  const page = Object.assign(new EventTarget(), { visibilityState: "visible" });
  const window = new EventTarget();
  vi.stubGlobal("document", page);
  vi.stubGlobal("window", window);
  const reload = vi.fn();
  vi.stubGlobal("location", { reload });
  // The module adds its listeners to the globals while it loads, so they must be stubbed before
  // this import.
  const { appLifecycle } = await import("./appLifecycle");
  const states: string[] = [];
  appLifecycle.observe((state) => states.push(state));

  function turn(visibilityState: string) {
    page.visibilityState = visibilityState;
    page.dispatchEvent(new Event("visibilitychange"));
  }
  // Without `persisted` this only confirms "resumed", so the observer hears nothing.
  window.dispatchEvent(new Event("pageshow"));
  turn("hidden");
  turn("visible");
  window.dispatchEvent(new Event("pagehide"));
  turn("hidden");

  expect(states).toEqual(["paused", "resumed", "detached"]);
  expect(reload).not.toHaveBeenCalled();
  window.dispatchEvent(Object.assign(new Event("pageshow"), { persisted: true }));
  expect(reload).toHaveBeenCalled();
});
