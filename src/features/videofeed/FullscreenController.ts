/*
 * Holds the state of the controls over a fullscreen video: whether they show, whether they are
 * locked and which level slider is open. Nearly every action ends in `show`, which restarts one
 * shared hiding timer; `leave` decides what happens when it runs out.
 */
import { makeAutoObservable } from "mobx";
import { Scope } from "../../kernel/Scope";
import { sound } from "../../player/sound";
import type { VideoFeedController } from "./VideoFeedController";

export type Level = "brightness" | "volume";

const SHOWN_MS = 3000;
const LOCK_SHOWN_MS = 2000;

/**
 * Lies outside the class so that the next controller starts with the brightness last set.
 */
let brightness = 1;

export class FullscreenController {
  readonly scope = new Scope();
  areControlsShown = true;
  isLocked = false;
  level: Level | undefined = undefined;
  brightness = brightness;
  #stopHiding = () => {};

  constructor(private readonly feed: VideoFeedController) {
    makeAutoObservable<this, "feed">(this, { feed: false }, { autoBind: true });
  }

  get volume(): number {
    return sound.audible;
  }

  onOpen(): void {
    this.show();
  }

  tap(): void {
    if (this.areControlsShown && !this.isLocked) this.hide();
    else this.show();
  }

  togglePlay(): void {
    this.feed.current?.togglePlay();
    this.show();
  }

  toggleLock(): void {
    this.isLocked = !this.isLocked;
    this.level = undefined;
    // `show` starts a new timer, so the one for a locked screen can be cancelled only after this
    // call.
    this.show();
    // Stays visible until the next tap, so that the person sees how to unlock the screen.
    if (this.isLocked) this.#stopHiding();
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

  /** Keeps the controls visible while a finger holds the progress bar. */
  hold(isHeld: boolean): void {
    if (isHeld) this.#stopHiding();
    else this.show();
  }

  private show(): void {
    this.areControlsShown = true;
    this.#stopHiding();
    this.#stopHiding = this.scope.after(this.isLocked ? LOCK_SHOWN_MS : SHOWN_MS, this.leave);
  }

  /**
   * While an unlocked video is paused, the controls stay and only the slider closes. No new timer
   * starts then; the next `show`, such as the one in `togglePlay`, sets it going again.
   */
  private leave(): void {
    if (this.isLocked || !this.feed.current?.isPaused) this.hide();
    else this.level = undefined;
  }

  private hide(): void {
    this.#stopHiding();
    this.areControlsShown = false;
    this.level = undefined;
  }
}
