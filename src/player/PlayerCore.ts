import { autorun, makeAutoObservable } from "mobx";
import { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";
import { attachCopy } from "./attachCopy";
import { attachVideo, isPlaylist } from "./attachVideo";
import { loadedEnd } from "./loadedEnd";
import { Rescue, type Suspect, type Trouble } from "./Rescue";
import { sound } from "./sound";
import { videoShapes } from "./videoShapes";

/** "loading" until the picture can move, "stalled" when it has to wait for more data. */
export type PlayerState =
  | "empty"
  | "loading"
  | "paused"
  | "playing"
  | "stalled"
  | "ended"
  | "failed";

/** With this many seconds loaded ahead, a video can play on without the network for a while. */
const ENOUGH = 5;

/** If no picture shows after this many seconds of sound, the browser can't decode the video. */
const LATEST_PICTURE = 0.5;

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

/** The player that started last. A phone plays the sound of one video at a time. */
let current: PlayerCore | undefined;

function pauseOthers(player: PlayerCore): void {
  if (current !== player) current?.giveWay();
  current = player;
}

/** Plays one video at a time, in a `video` element that views show. `open` replaces the video by another. */
export class PlayerCore {
  state: PlayerState = "empty";
  /** In seconds. */
  position = 0;
  /** In seconds; 0 until it is known. */
  duration = 0;
  /** Width over height of the picture; 0 until it is known. */
  aspect = 0;
  /** Whether there is a picture to look at, even if it doesn't move. */
  hasPicture = false;
  /** Whether the video has shown a picture beyond its beginning. */
  hasMoved = false;
  /** How many seconds are loaded ahead of the current position. */
  ahead = 0;
  /** Whether the video is being converted, since the browser can't decode it. It may play meanwhile. */
  isCompatTranscoding = false;
  /**
   * Whether something other than the app has stopped the video, such as a headset or a call. Also true if the
   * browser has refused to start it.
   */
  wasStopped = false;
  trouble: Trouble = undefined;
  /** Mutes only this video, whatever the volume of the others. */
  isMuted = false;
  url = "";
  /** Fetches a new address when `url` is missing or has expired. Used once per video. */
  renew: (() => Promise<string>) | undefined = undefined;

  /** Whether the browser can't decode the video, and needs a converted copy. */
  needsCopy = false;

  /** The position in seconds from which the video began to play, or to which it last jumped. */
  private begunAt = 0;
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

  /** Whether the video can't be loaded or is late, so that a tap should try again. */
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

  /** Unloads the video until `play` tries again. */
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
    // The browser allows sound if the page was touched meanwhile.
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

  /** What a tap on the picture does. */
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

  /** Call this during a tap, since browsers refuse sound without one. */
  toggleMute(): void {
    this.isMuted = !this.isMuted;
    sound.giveBack();
  }

  /** Jumps to a position in seconds. If the video isn't loaded yet, it will begin there. */
  seek(position: number): void {
    this.position = this.begunAt = position;
    this.video.currentTime = position;
  }

  /** Jumps to where another page has left the video. No picture shows until the video has arrived there. */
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

  /** Plays if that is wanted. In the background it pauses, and starts when the app is in front again. */
  private start(): void {
    if (!this.wantsToPlay) return;
    if (appLifecycle.state !== "resumed") return this.video.pause();
    pauseOthers(this);
    const { source } = this;
    // The video must be muted before `play` is called, or the browser may refuse it. The `autorun` in `load`
    // would be too late.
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
   * Browsers refuse sound until the page is touched, but mostly allow a muted video. Some phones refuse both.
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
    if (!this.needsCopy && !isPlaylist(this.url) && lacksDecoder(video, this.begunAt))
      return this.convert();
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

  /** Notes when a headset, a call or the browser has started or stopped the video. */
  private followOthers(): void {
    if (this.source.ended || appLifecycle.state !== "resumed") return;
    const { paused, ended } = this.video;
    if (!paused) this.wantsToPlay = true;
    else if (ended) this.wantsToPlay = false;
    else if (!this.wantsToPlay) return;
    else if (navigator.userActivation.hasBeenActive) this.stop();
    // Safari doesn't refuse a video with sound at once: it starts the video, and stops it right after.
    else this.startInSilence(this.video.muted);
  }

  private convert(): void {
    this.needsCopy = true;
    this.reload();
  }

  private fail(): void {
    if (!this.wantsToPlay) return this.giveUp();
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
  // A phone that saves data loads nothing until the video plays. Such a video is "paused", not "loading".
  const isFetching = video.networkState !== video.NETWORK_IDLE;
  if (video.readyState === video.HAVE_NOTHING && isFetching) return "loading";
  if (video.paused) return "paused";
  if (video.readyState >= video.HAVE_FUTURE_DATA) return "playing";
  return hasMoved ? "stalled" : "loading";
}

/**
 * Whether the browser can't decode the picture. Some browsers report no error then, and play the sound alone.
 */
function lacksDecoder({ error, videoWidth, currentTime }: HTMLVideoElement, begunAt: number) {
  if (error) return error.code === NOT_DECODED;
  return videoWidth === 0 && Math.abs(currentTime - begunAt) > LATEST_PICTURE;
}
