import { makeAutoObservable } from "mobx";

/** The volume that all players share. A single player can also be muted by itself. */
class Sound {
  /** From 0 to 1. */
  volume = 1;
  /** Whether the browser has refused sound, as it may do before the page is touched. */
  isHeldBack = false;
  #lastAudible = 1;

  constructor() {
    makeAutoObservable(this, {}, { autoBind: true });
  }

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

  /** Assumes that the browser allows sound now. */
  giveBack(): void {
    this.isHeldBack = false;
  }

  applyTo(video: HTMLVideoElement): void {
    video.volume = this.volume;
    // Some phones ignore the volume, but not `muted`.
    video.muted = this.audible === 0;
  }
}

export const sound = new Sound();
