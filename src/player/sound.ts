import { makeAutoObservable } from "mobx";

/** How loud videos are: what the person chose for one holds for all that follow. */
class Sound {
  /** From 0 to 1. */
  volume = 1;
  /** The browser lets videos play before the page was touched, but not their sound. */
  isHeldBack = false;
  #lastAudible = 1;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

  /** What is heard of it. */
  get audible(): number {
    return this.isHeldBack ? 0 : this.volume;
  }

  setVolume(volume: number): void {
    this.volume = volume;
    this.isHeldBack = false;
    if (volume > 0) this.#lastAudible = volume;
  }

  toggleMute(): void {
    this.setVolume(this.audible > 0 ? 0 : this.#lastAudible);
  }

  holdBack(): void {
    this.isHeldBack = true;
  }

  /** Needs a touch, or else the browser holds it back again. */
  giveBack(): void {
    this.isHeldBack = false;
  }

  applyTo(video: HTMLVideoElement): void {
    video.volume = this.volume;
    // Some phones leave the volume to their own keys, but do mute.
    video.muted = this.audible === 0;
  }
}

export const sound = new Sound();
