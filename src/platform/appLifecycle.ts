import { Broadcast } from "../kernel/Broadcast";

/** "resumed" in the foreground, "paused" in the background, "detached" while the page is closing. */
type AppState = "resumed" | "paused" | "detached";

const visibleState = (): AppState =>
  globalThis.document?.visibilityState === "hidden" ? "paused" : "resumed";

class AppLifecycle {
  state = visibleState();
  readonly #changes = new Broadcast<AppState>();

  constructor() {
    globalThis.document?.addEventListener("visibilitychange", () => {
      // A closing page also turns hidden, after "pagehide": it must stay "detached".
      if (this.state !== "detached") this.#enter(visibleState());
    });
    globalThis.window?.addEventListener("pagehide", () => this.#enter("detached"));
    globalThis.window?.addEventListener("pageshow", ({ persisted }) => {
      // Browsers may keep a page that was left, and show it again later. Its content may be out of date by
      // then.
      if (persisted) location.reload();
      else this.#enter(visibleState());
    });
  }

  observe(listener: (state: AppState) => void): () => void {
    return this.#changes.listen(listener);
  }

  #enter(state: AppState) {
    if (state === this.state) return;
    this.state = state;
    this.#changes.send(state);
  }
}

export const appLifecycle = new AppLifecycle();
