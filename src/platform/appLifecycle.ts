/** In front, in the background, or on its way out. */
export type AppState = "resumed" | "paused" | "detached";

type Listener = (state: AppState) => void;

const visibleState = (): AppState =>
  globalThis.document?.visibilityState === "hidden" ? "paused" : "resumed";

class AppLifecycle {
  state = visibleState();
  private readonly listeners = new Set<Listener>();

  constructor() {
    globalThis.document?.addEventListener("visibilitychange", () => {
      // A closing page turns hidden after it was left: that is no return to the background.
      if (this.state !== "detached") this.enter(visibleState());
    });
    globalThis.window?.addEventListener("pagehide", () => this.enter("detached"));
    globalThis.window?.addEventListener("pageshow", () => this.enter(visibleState()));
  }

  /** Calls `listener` at each change, until the returned function is called. */
  observe(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }

  private enter(state: AppState) {
    if (state === this.state) return;
    this.state = state;
    for (const listener of this.listeners) listener(state);
  }
}

export const appLifecycle = new AppLifecycle();
