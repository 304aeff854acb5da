/*
 * Holds a picture of the page at the start of the body until the app removes it.
 */
import { pause } from "../kernel/pause";
import styles from "./firstScreen.module.css";

let screen: HTMLElement | undefined;
let isAppThere = false;

export const firstScreen = {
  async show(view: HTMLElement): Promise<void> {
    // A view that is drawn too late would otherwise cover the running app.
    if (isAppThere) return;
    screen = view;
    screen.classList.add(styles.screen!);
    screen.inert = true;
    document.body.prepend(screen);
    // Broken pictures settle as well, so they don't hold up the screen.
    await Promise.allSettled([...screen.querySelectorAll("img")].map((image) => image.decode()));
  },

  remove(): void {
    isAppThere = true;
    screen?.remove();
  },

  /** Ignores failures, since the app works without the first screen. */
  async wait(drawn: Promise<void>, patienceMs: number): Promise<void> {
    await Promise.race([drawn.catch(() => {}), pause(patienceMs)]);
  },
};
