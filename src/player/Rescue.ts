import { Scope } from "../kernel/Scope";
import { appLifecycle } from "../platform/appLifecycle";
import { networkReturns } from "../platform/networkReturns";
import { probeNetworkReachable } from "../platform/probeNetworkReachable";
import { loadedEnd } from "./loadedEnd";

/** What it waits before each new try. When all were in vain it gives up. */
const PAUSES = [1000, 2000, 4000];
/** Seconds without a sign of life, until a video is pushed, and until it is loaded anew. */
const PUSH_AFTER = 6;
const RELOAD_AFTER = 15;
/** Somebody who has waited for so many seconds hears that the video doesn't come, though it may yet. */
const LATE_AFTER = 8;
/** Seconds of calm that make an earlier trouble forgotten. */
const CALM = 10;

/** Answers to a signed address that has expired, and to one that is wrong. */
const REFUSED = [403, 410];
const MISSING = [400, 404];

/** What a person should know who waits for a video. */
export type Trouble = "offline" | "late" | undefined;

/** What may have stopped a video. It is the file alone if not even a copy of it plays. */
export type Suspect = "line" | "line or file" | "file";

/** What it looks after. */
interface Patient {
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

/** Keeps a video going that somebody wants to see: through a cut line, a lost answer, an old address. */
export class Rescue {
  readonly #scope = new Scope();
  readonly #player: Patient;
  #isBusy = false;
  #tries = 0;
  #lastSign = "";
  #silence = 0;
  #calm = 0;
  /** Seconds for which somebody has waited in vain. */
  #wait = 0;
  #isCutOff = false;
  #hasProgressed = false;
  /** The server had the video, and yet the browser found nothing that it could play. */
  #isFileSuspect = false;

  constructor(player: Patient) {
    this.#player = player;
    const { signal } = this.#scope;
    player.video.addEventListener("progress", () => (this.#hasProgressed = true), { signal });
    this.#scope.every(1000, () => this.watch());
  }

  end(): void {
    this.#scope.end();
  }

  /** The person asks for another try, which is to have all its chances. */
  forget(): void {
    this.#tries = this.#silence = this.#wait = 0;
    this.#isFileSuspect = false;
  }

  /** Loads the video again as soon as there is hope. There is none for one that can't even be converted. */
  async begin(suspect: Suspect = "line"): Promise<void> {
    if (this.#isBusy) return;
    this.#isBusy = true;
    const url = await this.findAddress(suspect);
    this.#isBusy = false;
    if (this.#scope.ended) return;
    if (url && this.#player.isWanted) this.#player.reload(url);
    else this.#player.giveUp();
  }

  /** Some troubles tell nobody: the video just stands still, and nothing more of it comes. */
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

  /** Where the video can be had, once it can; nothing if there is no use in trying. */
  private async findAddress(suspect: Suspect): Promise<string | undefined> {
    const { url, renew } = this.#player;
    const status = url ? await this.ask(url) : 0;
    const isRefused = !url || REFUSED.includes(status);
    if (isRefused && renew) {
      // Once: a second refusal has another reason.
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

  /** What the server says to the address; 0 if it says nothing that a page may read. */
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
