import { autorun, makeAutoObservable } from "mobx";
import { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";
import { attachCopy } from "./attachCopy";
import { attachVideo, isPlaylist } from "./attachVideo";
import { loadedEnd } from "./loadedEnd";
import { Rescue, type Suspect, type Trouble } from "./Rescue";
import { sound } from "./sound";
import { videoShapes } from "./videoShapes";

export type PlayerState =
  | "empty"
  | "loading"
  | "paused"
  | "playing"
  | "stalled"
  | "ended"
  | "failed";

/** Seconds loaded ahead. */
const ENOUGH = 5;

/** For how many seconds a video may play without its picture. A slow phone needs some for the first frame. */
const LATEST_PICTURE = 3;

const CHANGES = [
  "loadedmetadata",
  "loadeddata",
  "canplay",
  "seeked",
  "progress",
  "suspend",
  "play",
  "playing",
  "waiting",
  "timeupdate",
  "pause",
  "ended",
  "error",
];

type Move = (node: Node, before: Node | null) => void;

/** Codes of `<video>` errors that the file itself may have caused. */
const NOT_DECODED = 3;
const NOT_SUPPORTED = 4;

let current: PlayerCore | undefined;

function pauseOthers(player: PlayerCore): void {
  if (current !== player) current?.giveWay();
  current = player;
}

export class PlayerCore {
  state: PlayerState = "empty";
  /** In seconds. */
  position = 0;
  /** In seconds; 0 until it is known. */
  duration = 0;
  /** Width over height of the picture; 0 until it is known. */
  aspect = 0;
  hasPicture = false;
  hasMoved = false;
  /** How many seconds are loaded ahead of the current position. */
  ahead = 0;
  /** Whether the video is being converted. It may play meanwhile. */
  isCompatTranscoding = false;
  /**
   * Whether something other than the app has stopped the video, such as a headset or a call. Also true if the
   * browser has refused to start it.
   */
  wasStopped = false;
  trouble: Trouble = undefined;
  /** Mutes only this player. */
  isMuted = false;
  url = "";
  /** Fetches a new address when `url` is empty or refused. */
  renew: (() => Promise<string>) | undefined = undefined;

  /** Whether to play a converted copy of the video. */
  needsCopy = false;

  /** The position in seconds to which `seek` last jumped. */
  private begunAt = 0;
  /** Whether the original plays, but without its picture. If it can't be converted, it goes on so. */
  private isSoundOnly = false;
  private source = new Scope();
  private rescue: Rescue | undefined;
  private wantsToPlay = false;

  constructor(readonly video: HTMLVideoElement = document.createElement("video")) {
    makeAutoObservable<this, "begunAt" | "source" | "rescue">(this, {
      video: false,
      url: false,
      renew: false,
      needsCopy: false,
      begunAt: false,
      source: false,
      rescue: false,
    });
    video.playsInline = true;
    video.preload = "metadata";
    for (const change of CHANGES) video.addEventListener(change, () => this.readElement());
    for (const change of ["play", "pause"])
      video.addEventListener(change, () => this.followOthers());
  }

  get isWanted(): boolean {
    return this.wantsToPlay;
  }

  get hasFailed(): boolean {
    return this.state === "failed" || this.trouble === "late";
  }

  get isPlaying(): boolean {
    return this.state === "playing" || this.state === "stalled";
  }

  get hasEnough(): boolean {
    const rest = this.duration - this.position;
    return this.hasPicture && this.ahead >= Math.min(ENOUGH, rest - 0.5);
  }

  showIn(place: Element): void {
    const { video } = this;
    // Newer browsers can move the video without stopping it.
    if ("moveBefore" in place && video.isConnected && place.isConnected)
      (place as Element & { moveBefore: Move }).moveBefore(video, null);
    else {
      const wasWanted = this.wantsToPlay;
      place.append(video);
      if (wasWanted) this.play();
    }
  }

  /** Gets a video ready, paused at its beginning. */
  open(url: string): void {
    this.close();
    this.url = url;
    this.rescue = new Rescue(this);
    this.load();
  }

  close(): void {
    this.rescue?.end();
    this.wantsToPlay = false;
    this.wasStopped = false;
    this.unload();
    this.needsCopy = false;
    this.isSoundOnly = false;
    this.state = "empty";
    this.position = 0;
    this.url = "";
    this.renew = undefined;
  }

  /** Keeps the position, and plays on if that was wanted. */
  reload(url = this.url): void {
    this.unload();
    this.url = url;
    this.load();
    this.start();
  }

  /** Unloads the video. `play` loads it again. */
  giveUp(): void {
    this.unload();
    this.needsCopy = false;
    this.wantsToPlay = false;
    this.state = "failed";
  }

  play(): void {
    if (this.state === "empty") return;
    if (this.state === "failed") {
      this.rescue?.forget();
      this.load();
    }
    // The browser may allow sound by now.
    sound.giveBack();
    this.wantsToPlay = true;
    this.wasStopped = false;
    this.start();
  }

  pause(): void {
    this.wantsToPlay = false;
    this.video.pause();
  }

  /** Pauses, since another video starts. Also ends a conversion. */
  giveWay(): void {
    this.pause();
    if (this.isCompatTranscoding) this.reload();
  }

  togglePlay(): void {
    if (this.hasFailed) this.giveUp();
    if (this.isPlaying) this.pause();
    else this.play();
  }

  replay(): void {
    this.seek(0);
    this.play();
  }

  setTrouble(trouble: Trouble): void {
    this.trouble = trouble;
  }

  setMuted(isMuted: boolean): void {
    this.isMuted = isMuted;
  }

  /** Call this during a tap, since browsers may refuse sound without one. */
  toggleMute(): void {
    this.isMuted = !this.isMuted;
    sound.giveBack();
  }

  /** Jumps to a position in seconds. If the video isn't loaded yet, it will begin there. */
  seek(position: number): void {
    this.position = this.begunAt = position;
    this.video.currentTime = position;
  }

  /** Jumps to where another page has left the video. The video is hidden until it has arrived there. */
  goOnAt(position: number): void {
    this.hasPicture = false;
    this.seek(position);
  }

  private applySound(): void {
    sound.applyTo(this.video);
    if (this.isMuted) this.video.muted = true;
  }

  private load(): void {
    const source = new Scope();
    this.source = source;
    this.state = "loading";
    this.seek(this.position);
    source.add(appLifecycle.observe(() => this.start()));
    source.add(autorun(() => this.applySound()));
    if (this.needsCopy) this.loadCopy(source);
    else attachVideo(this.video, this.url, source, () => this.fail());
  }

  private loadCopy(source: Scope): void {
    attachCopy(this.video, this.url, source, {
      isWanted: () => this.wantsToPlay,
      onTranscoding: (isTranscoding) => this.setTranscoding(isTranscoding),
      onKept: () => this.reload(),
    }).catch(() => source.ended || this.fail());
  }

  private setTranscoding(isTranscoding: boolean): void {
    this.isCompatTranscoding = isTranscoding;
  }

  private unload(): void {
    this.source.end();
    this.video.pause();
    this.video.removeAttribute("src");
    this.video.load();
    this.hasMoved = false;
    this.hasPicture = false;
    this.duration = 0;
    this.aspect = 0;
    this.isCompatTranscoding = false;
    this.ahead = 0;
    this.trouble = undefined;
    if (current === this) current = undefined;
  }

  private start(): void {
    if (!this.wantsToPlay) return;
    if (appLifecycle.state !== "resumed") return this.video.pause();
    pauseOthers(this);
    const { source } = this;
    // Muting must come before `play`, or the browser may refuse to play. The `autorun` in `load` would be too
    // late.
    this.applySound();
    const wasMuted = this.video.muted;
    this.video.play().catch((error: unknown) => {
      if (!source.ended && this.wantsToPlay) this.meetRefusal(error, wasMuted);
    });
  }

  private meetRefusal(error: unknown, wasMuted: boolean): void {
    if (error instanceof DOMException && error.name === "NotAllowedError")
      this.startInSilence(wasMuted);
  }

  /**
   * Browsers may refuse sound until the page is touched, but mostly allow a muted video. Some phones refuse
   * both.
   */
  private startInSilence(wasMuted: boolean): void {
    if (wasMuted) return this.stop();
    sound.holdBack();
    this.start();
  }

  private stop(): void {
    this.pause();
    this.wasStopped = true;
  }

  private readElement(): void {
    if (this.source.ended) return;
    const { video } = this;
    if (!this.needsCopy && !isPlaylist(this.url) && this.lacksDecoder()) return this.convert();
    if (video.error) return this.fail();
    this.position = video.currentTime;
    this.duration = Number.isFinite(video.duration) ? video.duration : 0;
    if (video.videoHeight > 0) this.aspect = video.videoWidth / video.videoHeight;
    if (this.aspect) videoShapes.set(this.url, this.aspect);
    if (video.readyState >= video.HAVE_CURRENT_DATA && !video.seeking) this.hasPicture = true;
    this.ahead = loadedEnd(video) - video.currentTime;
    if (this.hasPicture && video.currentTime > 0) this.hasMoved = true;
    this.state = stateOf(video, this.hasMoved);
  }

  /** Reacts when a headset, a call or the browser has started or stopped the video. */
  private followOthers(): void {
    if (this.source.ended || appLifecycle.state !== "resumed") return;
    const { paused, ended } = this.video;
    if (!paused) this.wantsToPlay = true;
    else if (ended) this.wantsToPlay = false;
    else if (!this.wantsToPlay) return;
    else if (navigator.userActivation.hasBeenActive) this.stop();
    // Safari may start a video with sound, and stop it right after.
    else this.startInSilence(this.video.muted);
  }

  /** Some browsers report no error for a picture that they can't decode, and play the sound alone. */
  private lacksDecoder(): boolean {
    const { error, videoWidth, currentTime } = this.video;
    if (error) return error.code === NOT_DECODED;
    const isLate = Math.abs(currentTime - this.begunAt) > LATEST_PICTURE;
    return isLate && !this.isSoundOnly && videoWidth === 0 && framesOf(this.video) === 0;
  }

  private convert(): void {
    this.isSoundOnly = !this.video.error;
    this.needsCopy = true;
    this.reload();
  }

  private fail(): void {
    if (!this.wantsToPlay) return this.giveUp();
    if (this.needsCopy && this.isSoundOnly) {
      this.needsCopy = false;
      return this.reload();
    }
    const suspect = this.findSuspect();
    this.unload();
    this.state = "loading";
    this.needsCopy = false;
    void this.rescue?.begin(suspect);
  }

  /** Browsers may report the same error for a file that can't be loaded and one that can't be decoded. */
  private findSuspect(): Suspect {
    if (this.needsCopy) return "file";
    const isUnclear = this.video.error?.code === NOT_SUPPORTED && !isPlaylist(this.url);
    return isUnclear ? "line or file" : "line";
  }
}

function stateOf(video: HTMLVideoElement, hasMoved: boolean): PlayerState {
  if (video.ended) return "ended";
  // A phone that saves data may load nothing until the video plays. Such a video is "paused", not "loading".
  const isFetching = video.networkState !== video.NETWORK_IDLE;
  if (video.readyState === video.HAVE_NOTHING && isFetching) return "loading";
  if (video.paused) return "paused";
  if (video.readyState >= video.HAVE_FUTURE_DATA) return "playing";
  return hasMoved ? "stalled" : "loading";
}

const framesOf = (video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames;
