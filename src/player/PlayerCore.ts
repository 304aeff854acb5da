import { autorun, makeAutoObservable } from "mobx";
import { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";
import { attachCopy } from "./attachCopy";
import { attachVideo, isPlaylist } from "./attachVideo";
import { loadedEnd } from "./loadedEnd";
import { Rescue, type Suspect, type Trouble } from "./Rescue";
import { sound } from "./sound";
import { videoShapes } from "./videoShapes";

/** "loading" until the picture can move, "stalled" when it has to stop for more. */
export type PlayerState =
  | "empty"
  | "loading"
  | "paused"
  | "playing"
  | "stalled"
  | "ended"
  | "failed";

/** So much ahead, in seconds, a video can do without the line for a while. */
const ENOUGH = 5;

/** In seconds of sound: a video that shows no picture by then has none that the browser can decode. */
const LATEST_PICTURE = 0.5;

/** After any of these the element may be in another state. */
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

/** The codes of a media element's errors, as far as the video may be at fault. */
const NOT_DECODED = 3;
const NOT_SUPPORTED = 4;

/** The player that started last: a phone gives its sound to one at a time. */
let current: PlayerCore | undefined;

function pauseOthers(player: PlayerCore): void {
  if (current !== player) current?.giveWay();
  current = player;
}

/**
 * Plays one video at a time, without a view: whoever shows it places `video`. A new source ends all
 * that the former one had started, so that nothing of it can come late.
 */
export class PlayerCore {
  state: PlayerState = "empty";
  /** In seconds. */
  position = 0;
  /** In seconds; 0 until it is known. */
  duration = 0;
  /** Width over height of the picture; 0 until it is known. */
  aspect = 0;
  /** Whether there is a picture to look at, be it still. */
  hasPicture = false;
  /** Whether the source has shown a picture past its beginning. */
  hasMoved = false;
  /** In seconds, how much is loaded from the picture on. */
  ahead = 0;
  /** Whether the video is being converted, as the browser can't decode it. It may play meanwhile. */
  isCompatTranscoding = false;
  /** Whether something else than the app stopped it: a headset, a call, a browser that waits for a touch. */
  wasStopped = false;
  /** Why somebody has to wait for it so long. */
  trouble: Trouble = undefined;
  /** This one is silent, however loud others are. */
  isMuted = false;
  url = "";
  /** Finds another address when the server no longer takes this one: those that are signed run out. */
  renew: (() => Promise<string>) | undefined = undefined;

  /** The browser can't decode the video itself. */
  needsCopy = false;

  /** In seconds, where the video was last set to: from there on it plays. */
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

  /** Whether it plays, or will as soon as it can. */
  get isWanted(): boolean {
    return this.wantsToPlay;
  }

  /** A tap tries again then. */
  get hasFailed(): boolean {
    return this.state === "failed" || this.trouble === "late";
  }

  get isPlaying(): boolean {
    return this.state === "playing" || this.state === "stalled";
  }

  /** Whether it would play on for a while if nothing more came. */
  get hasEnough(): boolean {
    const rest = this.duration - this.position;
    return this.hasPicture && this.ahead >= Math.min(ENOUGH, rest - 0.5);
  }

  /** Moves the picture to another place on the page. What plays goes on. */
  showIn(place: Element): void {
    const { video } = this;
    // Newer browsers move an element without stopping it.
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

  /** Lets go of the video and its memory. */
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

  /** Gets the video once more, where it was. */
  reload(url = this.url): void {
    this.unload();
    this.url = url;
    this.load();
    this.start();
  }

  /** The video can't be had. A tap tries again. */
  giveUp(): void {
    this.unload();
    this.needsCopy = false;
    this.wantsToPlay = false;
    this.state = "failed";
  }

  /** Starts as soon as the video can. After a failure it tries again from where it had come to. */
  play(): void {
    if (this.state === "empty") return;
    if (this.state === "failed") {
      this.rescue?.forget();
      this.load();
    }
    // Meanwhile the page may have been touched.
    sound.giveBack();
    this.wantsToPlay = true;
    this.wasStopped = false;
    this.start();
  }

  pause(): void {
    this.wantsToPlay = false;
    this.video.pause();
  }

  /** Another video starts: a phone also converts only one at a time. */
  giveWay(): void {
    this.pause();
    if (this.isCompatTranscoding) this.reload();
  }

  /** What a tap on the picture does. While the video loads, every tap asks for its start. */
  togglePlay(): void {
    if (this.hasFailed) this.giveUp();
    if (this.isPlaying) this.pause();
    else this.play();
  }

  /** Begins anew after the end, if it is still wanted. */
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

  /** For a tap: without one the browser would hold the sound back. */
  toggleMute(): void {
    this.isMuted = !this.isMuted;
    sound.giveBack();
  }

  /** Takes seconds. Before the video is there it sets where it will begin. */
  seek(position: number): void {
    this.position = this.begunAt = position;
    this.video.currentTime = position;
  }

  /** Goes on where another page has left the video: until it is there, it has nothing to show. */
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

  /** Plays if that is wanted, now or when the app is in front again. */
  private start(): void {
    if (!this.wantsToPlay) return;
    if (appLifecycle.state !== "resumed") return this.video.pause();
    pauseOthers(this);
    const { source } = this;
    // At once: the browser decides by it whether the video may start.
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

  /** Browsers hold back sound until a page has been touched, and some phones hold back all video. */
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

  /**
   * Headsets, calls and the browser itself start and stop a video too. In the background a stop is
   * only for the time being.
   */
  private followOthers(): void {
    if (this.source.ended || appLifecycle.state !== "resumed") return;
    const { paused, ended } = this.video;
    if (!paused) this.wantsToPlay = true;
    else if (ended) this.wantsToPlay = false;
    else if (!this.wantsToPlay) return;
    else if (navigator.userActivation.hasBeenActive) this.stop();
    // Safari lets a video start, and stops it once it finds its sound.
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

  /** A browser calls a file that it can't get and one that it can't decode by the same name. */
  private findSuspect(): Suspect {
    if (this.needsCopy) return "file";
    const isUnclear = this.video.error?.code === NOT_SUPPORTED && !isPlaylist(this.url);
    return isUnclear ? "line or file" : "line";
  }
}

function stateOf(video: HTMLVideoElement, hasMoved: boolean): PlayerState {
  if (video.ended) return "ended";
  // A phone that saves data fetches nothing before the video is to play.
  const isFetching = video.networkState !== video.NETWORK_IDLE;
  if (video.readyState === video.HAVE_NOTHING && isFetching) return "loading";
  if (video.paused) return "paused";
  if (video.readyState >= video.HAVE_FUTURE_DATA) return "playing";
  return hasMoved ? "stalled" : "loading";
}

/**
 * Of some videos a browser that can't decode the picture plays the sound alone, and reports no error.
 * Others know the size of a good picture only a little after the sound has begun. `played` can't tell how
 * long that is: it may count what was left out when a video was set to a place before it had loaded.
 */
function lacksDecoder({ error, videoWidth, currentTime }: HTMLVideoElement, begunAt: number) {
  if (error) return error.code === NOT_DECODED;
  return videoWidth === 0 && Math.abs(currentTime - begunAt) > LATEST_PICTURE;
}
