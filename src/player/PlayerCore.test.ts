import { when } from "mobx";
import { beforeEach, expect, test, vi } from "vitest";
import type { Scope } from "../kernel/Scope";
import type { CopyPlayer } from "./attachCopy";
import { PlayerCore } from "./PlayerCore";
import { sound } from "./sound";

const page = vi.hoisted(() => {
  const document = Object.assign(new EventTarget(), { visibilityState: "visible" });
  vi.stubGlobal("document", document);
  return document;
});

const touch = vi.hoisted(() => {
  const userActivation = { hasBeenActive: true };
  vi.stubGlobal("navigator", { userActivation });
  return userActivation;
});

const stream = vi.hoisted(() => ({ loaded: [] as string[], fail: () => {} }));
vi.mock("hls.js/light", () => ({
  default: class {
    static Events = { ERROR: "error" };
    on = (_: string, listen: (_: string, error: { fatal: boolean }) => void) =>
      (stream.fail = () => listen("error", { fatal: true }));
    loadSource = (url: string) => stream.loaded.push(url);
    attachMedia = () => {};
    destroy = () => {};
  },
}));

/** Stands for the copy of a video that the browser can't decode. */
const copy = vi.hoisted(() => ({ of: [] as string[], isRunning: false, fail: () => {} }));
vi.mock("./attachCopy", () => ({
  attachCopy: (_video: unknown, url: string, source: Scope, player: CopyPlayer) =>
    new Promise((_, reject) => {
      copy.of.push(url);
      copy.fail = () => reject(new Error());
      const begin = when(player.isWanted, () => {
        copy.isRunning = true;
        player.onTranscoding(true);
      });
      source.add(begin);
      source.add(() => (copy.isRunning = false));
    }),
}));

/** Finds no way to go on. */
vi.mock("./Rescue", () => ({
  Rescue: class {
    constructor(private readonly player: PlayerCore) {}
    begin = () => this.player.giveUp();
    forget = () => {};
    end = () => {};
  },
}));

const ONE = "http://media.test/one.mp4";
const TWO = "http://media.test/two.mp4";
const PLAYLIST = "http://media.test/three.m3u8?key=1";

/** What has played of a video: so many seconds, at places a minute apart. */
const heard = (...seconds: number[]) => ({
  length: seconds.length,
  start: (index: number) => 60 * index,
  end: (index: number) => 60 * index + seconds[index]!,
});

/** As much of a media element as decides what a player does. */
class FakeVideo extends EventTarget {
  readonly HAVE_NOTHING = 0;
  readonly HAVE_CURRENT_DATA = 2;
  readonly HAVE_FUTURE_DATA = 3;
  readonly NETWORK_IDLE = 1;
  networkState = 2;
  readyState = 0;
  currentTime = 0;
  paused = true;
  ended = false;
  muted = false;
  volume = 1;
  videoWidth = 540;
  error: object | null = null;
  buffered = { length: 0 };
  played = heard();
  /** What the browser allows without a touch. */
  allows: "sound" | "silence" | "nothing" = "sound";
  private source = "";

  get src() {
    return this.source;
  }
  set src(url: string) {
    this.source = url;
    this.load();
  }
  canPlayType = () => "";
  removeAttribute = () => (this.source = "");
  load() {
    Object.assign(this, { readyState: 0, paused: true, ended: false, error: null });
  }
  async play() {
    if (this.allows === "nothing" || (this.allows === "silence" && !this.muted))
      throw new DOMException("", "NotAllowedError");
    this.paused = false;
    this.tell("play");
  }
  pause() {
    if (this.paused) return;
    this.paused = true;
    this.tell("pause");
  }
  tell(event: string, change: Partial<FakeVideo> = {}) {
    Object.assign(this, change);
    this.dispatchEvent(new Event(event));
  }
}

function newPlayer() {
  const video = new FakeVideo();
  return { video, player: new PlayerCore(video as unknown as HTMLVideoElement) };
}

/** Lets every answer that is due arrive. */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

function turn(visibilityState: string) {
  page.visibilityState = visibilityState;
  page.dispatchEvent(new Event("visibilitychange"));
}

beforeEach(() => {
  stream.loaded = [];
  copy.of = [];
});

test("goes from loading to playing, stalls, and ends", async () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  const seen = [player.state];
  const steps: [string, Partial<FakeVideo>][] = [
    ["loadedmetadata", { readyState: 1 }],
    ["playing", { readyState: 4 }],
    ["timeupdate", { currentTime: 0.2 }],
    ["waiting", { readyState: 2 }],
    ["ended", { readyState: 4, paused: true, ended: true }],
  ];
  for (const [event, change] of steps) {
    video.tell(event, change);
    seen.push(player.state);
  }
  expect(seen).toEqual(["loading", "loading", "playing", "playing", "stalled", "ended"]);
  expect(player).toMatchObject({ hasMoved: true, position: 0.2 });
});

test("a stream that was replaced while its player loaded never starts", async () => {
  const { video, player } = newPlayer();
  player.open(PLAYLIST);
  player.play();
  player.open(TWO);
  await settle();
  expect(stream.loaded).toEqual([]);
  expect(video).toMatchObject({ src: TWO, paused: true });

  player.open(PLAYLIST);
  await settle();
  expect(stream.loaded).toEqual([PLAYLIST]);
});

test("a refusal that comes after a new source leaves its sound alone", async () => {
  const { video, player } = newPlayer();
  video.allows = "silence";
  player.open(ONE);
  player.play();
  player.open(TWO);
  video.allows = "sound";
  player.play();
  await settle();
  expect(video).toMatchObject({ muted: false, paused: false });
});

test("impatient taps while a video loads ask for its start, not for a pause", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.togglePlay();
  player.togglePlay();
  expect(video.paused).toBe(false);
  video.tell("playing", { readyState: 4 });
  player.togglePlay();
  expect(player.state).toBe("paused");
});

test.each([
  ["silence", { paused: false, muted: true }],
  ["nothing", { paused: true }],
] as const)("where the browser allows %s before a touch", async (allows, element) => {
  const { video, player } = newPlayer();
  video.allows = allows;
  player.open(ONE);
  video.tell("canplay", { readyState: 4 });
  player.play();
  await settle();
  expect(video).toMatchObject(element);
  expect(player.wasStopped).toBe(video.paused);
  expect(sound.isHeldBack).toBe(true);

  video.allows = "sound";
  player.pause();
  player.play();
  await settle();
  expect(video).toMatchObject({ paused: false, muted: false });
  expect(sound.isHeldBack).toBe(false);
});

test("pauses in the background, and goes on only if it is still wanted", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  turn("hidden");
  expect(video.paused).toBe(true);
  turn("visible");
  expect(video.paused).toBe(false);

  turn("hidden");
  player.pause();
  turn("visible");
  expect(video.paused).toBe(true);
});

test("tells a stop by a headset from one that the app wanted", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  player.pause();
  expect(player.wasStopped).toBe(false);
  player.play();
  video.pause();
  expect(player).toMatchObject({ wasStopped: true, isWanted: false });
  player.open(TWO);
  expect(player.wasStopped).toBe(false);
});

test("goes on in silence when the browser stops it for its sound before anybody touched the page", () => {
  touch.hasBeenActive = false;
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  video.pause();
  expect(video).toMatchObject({ paused: false, muted: true });
  video.pause();
  expect(player.wasStopped).toBe(true);
  touch.hasBeenActive = true;
  sound.giveBack();
});

test("a start pauses the video that played elsewhere", () => {
  const [first, second] = [newPlayer(), newPlayer()];
  for (const { player } of [first, second]) {
    player.open(ONE);
    player.play();
  }
  expect([first.video.paused, second.video.paused]).toEqual([true, false]);
});

test("tries again where a failure had stopped it", async () => {
  const { video, player } = newPlayer();
  player.open(PLAYLIST);
  player.play();
  await settle();
  video.tell("timeupdate", { readyState: 4, currentTime: 7 });
  stream.fail();
  expect(player).toMatchObject({ state: "failed", hasMoved: false });

  video.currentTime = 0;
  player.togglePlay();
  await settle();
  expect(stream.loaded).toEqual([PLAYLIST, PLAYLIST]);
  expect(video).toMatchObject({ currentTime: 7, paused: false });
});

test("once closed, nothing that comes late starts or changes it", async () => {
  const { video, player } = newPlayer();
  player.open(PLAYLIST);
  player.play();
  player.close();
  player.togglePlay();
  turn("hidden");
  turn("visible");
  await settle();
  video.tell("timeupdate", { currentTime: 3, readyState: 4 });
  expect(stream.loaded).toEqual([]);
  expect(video.paused).toBe(true);
  expect(player).toMatchObject({ state: "empty", position: 0 });
});

const ABORTED = { code: 2 };
const UNDECODED = { code: 3 };
const UNSUPPORTED = { code: 4 };
const SOUND_ALONE = { readyState: 4, videoWidth: 0, played: heard(1) };
const SOUND_FIRST = { readyState: 4, videoWidth: 0, played: heard(0.2) };
const SEEN = { readyState: 4, videoWidth: 540 };

test.each<[string, string, Partial<FakeVideo>[], string[], string]>([
  ["can't be decoded", ONE, [{ error: UNDECODED }], [ONE], "loading"],
  ["gives its sound alone", ONE, [SOUND_ALONE], [ONE], "loading"],
  [
    "gives its sound alone after a seek",
    ONE,
    [{ ...SOUND_ALONE, played: heard(0.2, 1) }],
    [ONE],
    "loading",
  ],
  ["shows its picture late", ONE, [SOUND_FIRST, SEEN], [], "playing"],
  ["isn't supported", ONE, [{ error: UNSUPPORTED }, { error: UNSUPPORTED }], [ONE], "loading"],
  ["didn't come at first", ONE, [{ error: UNSUPPORTED }, SEEN], [], "playing"],
  ["breaks off", ONE, [{ error: ABORTED }], [], "failed"],
  ["is a stream", `${ONE}?as=.m3u8`, [{ error: UNDECODED }], [], "failed"],
])("makes a copy only of what it can't decode: a video that %s", (_, url, news, copied, state) => {
  const { video, player } = newPlayer();
  player.open(url);
  player.play();
  for (const change of news) video.tell(change.error ? "error" : "loadedmetadata", change);
  expect(copy.of).toEqual(copied);
  expect(player).toMatchObject({ state, isWanted: state !== "failed" });
  player.close();
});

test("a copy that can't be made is a failure, and a new try begins with the video itself", async () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  video.tell("error", { error: UNDECODED });
  copy.fail();
  await settle();
  expect(player).toMatchObject({ state: "failed", isCompatTranscoding: false });
  player.togglePlay();
  expect(copy.of).toEqual([ONE]);
  expect(video).toMatchObject({ src: ONE, paused: false });
});

test("a good video that didn't come ahead of time isn't converted later", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  for (let time = 0; time < 2; time++) video.tell("error", { error: UNSUPPORTED });
  player.play();
  expect(copy.of).toEqual([]);
  expect(video).toMatchObject({ src: ONE, paused: false });
});

test("converts only for the video that plays", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  video.tell("error", { error: UNDECODED });
  player.pause();
  expect(copy.isRunning).toBe(true);

  const other = newPlayer().player;
  other.open(TWO);
  other.play();
  expect(copy.isRunning).toBe(false);
  player.play();
  expect(copy.isRunning).toBe(true);
});
