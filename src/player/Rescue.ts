import { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";
import { networkReturns } from "../platform/networkReturns";
import { probeNetworkReachable } from "../platform/probeNetworkReachable";
import { loadedEnd } from "./loadedEnd";

/** In milliseconds. */
const PAUSES = [1000, 2000, 4000];
/** After this many seconds without progress, a seek to the same position may get the video going again. */
const PUSH_AFTER = 6;
const RELOAD_AFTER = 15;
const LATE_AFTER = 8;
/** In seconds. */
const CALM = 10;

const REFUSED = [403, 410];
const MISSING = [400, 404];

export type Trouble = "offline" | "late" | undefined;

/** What may have stopped a video: the network or the server ("line"), the file itself, or any of them. */
export type Suspect = "line" | "line or file" | "file";

interface RescuedPlayer {
  readonly video: HTMLVideoElement;
  readonly url: string;
  readonly isWanted: boolean;
  readonly hasMoved: boolean;
  readonly isCompatTranscoding: boolean;
  renew: (() => Promise<string>) | undefined;
  needsCopy: boolean;
  setTrouble(trouble: Trouble): void;
  reload(url: string): void;
  giveUp(): void;
}

export class Rescue {
  readonly #scope = new Scope();
  readonly #player: RescuedPlayer;
  #isBusy = false;
  #tries = 0;
  #lastSign = "";
  #silence = 0;
  #calm = 0;
  /** For how many seconds the person has waited without any progress. */
  #wait = 0;
  #isCutOff = false;
  #hasProgressed = false;
  #isFileSuspect = false;

  constructor(player: RescuedPlayer) {
    this.#player = player;
    const { signal } = this.#scope;
    player.video.addEventListener("progress", () => (this.#hasProgressed = true), { signal });
    this.#scope.every(1000, () => this.watch());
  }

  end(): void {
    this.#scope.end();
  }

  forget(): void {
    this.#tries = this.#silence = this.#wait = 0;
    this.#isFileSuspect = false;
  }

  async begin(suspect: Suspect = "line"): Promise<void> {
    if (this.#isBusy) return;
    this.#isBusy = true;
    const url = await this.findAddress(suspect);
    this.#isBusy = false;
    if (this.#scope.ended) return;
    if (url && this.#player.isWanted) this.#player.reload(url);
    else this.#player.giveUp();
  }

  /** Checks every second whether the video makes progress, since it may stop without reporting an error. */
  private watch(): void {
    const { video, isWanted, hasMoved, isCompatTranscoding } = this.#player;
    const sign = `${video.currentTime} ${loadedEnd(video)}`;
    const isAlive = sign !== this.#lastSign || this.#hasProgressed;
    this.#lastSign = sign;
    this.#hasProgressed = false;
    if (isAlive && ++this.#calm >= CALM) this.forget();
    const isAwaited = isWanted && !isCompatTranscoding && appLifecycle.state === "resumed";
    this.#wait = isAlive || !isAwaited ? 0 : this.#wait + 1;
    this.#player.setTrouble(this.trouble);
    if (isAlive || this.#isBusy || !isAwaited) {
      this.#silence = 0;
      return;
    }
    this.#calm = 0;
    this.#silence++;
    if (this.#silence === PUSH_AFTER && hasMoved) video.currentTime += 0;
    if (this.#silence === RELOAD_AFTER) void this.begin();
  }

  private get trouble(): Trouble {
    if (this.#wait > 0 && (this.#isCutOff || !navigator.onLine)) return "offline";
    return this.#wait >= LATE_AFTER ? "late" : undefined;
  }

  /** Returns undefined if the video should be given up. */
  private async findAddress(suspect: Suspect): Promise<string | undefined> {
    const { url, renew } = this.#player;
    const status = url ? await this.ask(url) : 0;
    const isRefused = !url || REFUSED.includes(status);
    if (isRefused && renew) {
      // Renews the address only once.
      this.#player.renew = undefined;
      return renew().catch(() => undefined);
    }
    const isThere = status === 200 || status === 206;
    if (isRefused || MISSING.includes(status) || (isThere && suspect === "file")) return undefined;
    const wasFileSuspect = this.#isFileSuspect;
    this.#isFileSuspect = isThere && suspect === "line or file";
    if (wasFileSuspect && this.#isFileSuspect) {
      this.#player.needsCopy = true;
      return url;
    }
    if (!(await probeNetworkReachable())) {
      this.#isCutOff = true;
      await networkReturns(this.#scope.signal);
      this.#isCutOff = false;
      return url;
    }
    const pause = PAUSES[this.#tries++];
    if (pause === undefined) return undefined;
    await new Promise<void>((resolve) => void this.#scope.after(pause, resolve));
    return url;
  }

  /** The status with which the server answers. 0 if there is no answer, or none that a page may read. */
  private async ask(url: string): Promise<number> {
    try {
      const { status, body } = await fetch(url, {
        headers: { range: "bytes=0-0" },
        cache: "no-store",
        signal: AbortSignal.any([this.#scope.signal, AbortSignal.timeout(5000)]),
      });
      void body?.cancel();
      return status;
    } catch {
      return 0;
    }
  }
}
