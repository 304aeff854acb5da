import { makeAutoObservable } from "mobx";
import { Scope } from "../../kernel/Scope";
import { sound } from "../../player/sound";
import type { VideoItemController } from "./VideoItemController";

export type Level = "brightness" | "volume";

/** How long the controls stay when nobody touches them. */
const SHOWN_MS = 3000;
/** A locked screen shows its lock for a moment only. */
const LOCK_SHOWN_MS = 2000;

/** Chosen once, it holds for every video until the app closes. */
let brightness = 1;

/** The controls over a video that fills the screen. They leave while it plays. */
export class FullscreenController {
  readonly scope = new Scope();
  areControlsShown = true;
  isLocked = false;
  /** The slider that is open. */
  level: Level | undefined = undefined;
  brightness = brightness;
  #stopHiding = () => {};

  constructor(readonly item: VideoItemController) {
    makeAutoObservable(this, { item: false }, { autoBind: true });
  }

  get volume(): number {
    return sound.audible;
  }

  onOpen(): void {
    this.show();
  }

  /** A tap on the picture. */
  tap(): void {
    if (this.areControlsShown && !this.isLocked) this.hide();
    else this.show();
  }

  togglePlay(): void {
    this.item.togglePlay();
    this.show();
  }

  toggleLock(): void {
    this.isLocked = !this.isLocked;
    this.level = undefined;
    this.show();
  }

  toggleLevel(level: Level): void {
    this.level = this.level === level ? undefined : level;
    this.show();
  }

  setLevel(level: Level, value: number): void {
    if (level === "brightness") this.brightness = brightness = value;
    else sound.setVolume(value);
    this.show();
  }

  toggleMute(): void {
    sound.toggleMute();
    this.show();
  }

  /** The finger is on the progress bar: the controls wait for it. */
  hold(isHeld: boolean): void {
    if (isHeld) this.#stopHiding();
    else this.show();
  }

  private show(): void {
    this.areControlsShown = true;
    this.#stopHiding();
    this.#stopHiding = this.scope.after(this.isLocked ? LOCK_SHOWN_MS : SHOWN_MS, this.leave);
  }

  /** Nobody has touched them for a while. While the video stands still, only the slider goes. */
  private leave(): void {
    if (this.isLocked || !this.item.isPaused) this.hide();
    else this.level = undefined;
  }

  private hide(): void {
    this.#stopHiding();
    this.areControlsShown = false;
    this.level = undefined;
  }
}
