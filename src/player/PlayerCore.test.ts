import { beforeEach, expect, test, vi } from "vitest";
import { PlayerCore } from "./PlayerCore";

const page = vi.hoisted(() => {
  const document = Object.assign(new EventTarget(), { visibilityState: "visible" });
  vi.stubGlobal("document", document);
  return document;
});

const stream = vi.hoisted(() => ({ loaded: [] as string[], fail: () => {} }));
vi.mock("hls.js", () => ({
  default: class {
    static Events = { ERROR: "error" };
    on = (_: string, listen: (_: string, error: { fatal: boolean }) => void) =>
      (stream.fail = () => listen("error", { fatal: true }));
    loadSource = (url: string) => stream.loaded.push(url);
    attachMedia = () => {};
    destroy = () => {};
  },
}));

const ONE = "http://media.test/one.mp4";
const TWO = "http://media.test/two.mp4";
const PLAYLIST = "http://media.test/three.m3u8?key=1";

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
  error: object | null = null;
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
  ["silence", { paused: false, muted: true }, { isSilenced: true }],
  ["nothing", { paused: true }, { state: "paused" }],
] as const)("where the browser allows %s before a touch", async (allows, element, state) => {
  const { video, player } = newPlayer();
  video.allows = allows;
  player.open(ONE);
  video.tell("canplay", { readyState: 4 });
  player.play();
  await settle();
  expect(video).toMatchObject(element);
  expect(player).toMatchObject(state);

  video.allows = "sound";
  player.pause();
  player.play();
  await settle();
  expect(video).toMatchObject({ paused: false, muted: false });
  expect(player.isSilenced).toBe(false);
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
