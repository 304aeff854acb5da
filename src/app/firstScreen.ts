import { pause } from "../kernel/pause";
import styles from "./firstScreen.module.css";

let screen: HTMLElement | undefined;
let isAppThere = false;

/** What the first page looks like, while the app itself is still on its way. */
export const firstScreen = {
  /** Resolves when the pictures are there. */
  async show(view: HTMLElement): Promise<void> {
    if (isAppThere) return;
    screen = view;
    screen.classList.add(styles.screen!);
    screen.inert = true;
    document.body.prepend(screen);
    await Promise.allSettled([...screen.querySelectorAll("img")].map((image) => image.decode()));
  },

  /** The app's own page covers it by now. */
  remove(): void {
    isAppThere = true;
    screen?.remove();
  },

  /** Waits for it, though not for long. Whatever goes wrong with it, the app itself can do without. */
  async wait(drawn: Promise<void>, patienceMs: number): Promise<void> {
    await Promise.race([drawn.catch(() => {}), pause(patienceMs)]);
  },
};
