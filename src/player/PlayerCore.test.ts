/*
 * Runs a real PlayerCore on a scripted video element and checks its state, its sound and what it
 * asks of its helpers. hls.js, `attachCopy` and `Rescue` are mocked: they note calls in the
 * hoisted objects `stream`, `copy` and `rescue`, and a test breaks a stream or a conversion by
 * calling `fail`. Element changes go through `FakeVideo.tell`, which dispatches the events that
 * PlayerCore listens to. The players share one `sound` and one record of which player is current,
 * so a test that changes these must undo it.
 */
import { when } from "mobx";
import { beforeEach, expect, test, vi } from "vitest";
import type { Scope } from "../kernel/Scope";
import type { CopyPlayer } from "./attachCopy";
import { PlayerCore } from "./PlayerCore";
import type { Suspect } from "./Rescue";
import { sound } from "./sound";

/**
 * Hoisted above the imports, so that `document` exists when the imported modules are evaluated. It
 * must be an EventTarget, since `turn` dispatches `visibilitychange` on it.
 */
const page = vi.hoisted(() => {
  const document = Object.assign(new EventTarget(), { visibilityState: "visible" });
  vi.stubGlobal("document", document);
  return document;
});

/**
 * With `hasBeenActive` true, PlayerCore takes an unexpected pause for a headset or a call. With
 * false, it tries again in silence.
 */
const touch = vi.hoisted(() => {
  const userActivation = { hasBeenActive: true };
  vi.stubGlobal("navigator", { userActivation });
  return userActivation;
});

const stream = vi.hoisted(() => ({ loaded: [] as string[], fail: () => {} }));
vi.mock("hls.js/light", () => ({
  default: class {
    static Events = { ERROR: "error" };
    /**
     * Keeps just the latest listener, whatever event it was registered for. Until then
     * `stream.fail` does nothing.
     */
    on = (_: string, listen: (_: string, error: { fatal: boolean }) => void) =>
      (stream.fail = () => listen("error", { fatal: true }));
    loadSource = (url: string) => stream.loaded.push(url);
    attachMedia = () => {};
    destroy = () => {};
  },
}));

const copy = vi.hoisted(() => ({ of: [] as string[], isRunning: false, fail: () => {} }));
// The promise never resolves. It stays pending like a long conversion, or rejects when a test
// calls `copy.fail`.
vi.mock("./attachCopy", () => ({
  attachCopy: (_video: unknown, url: string, source: Scope, player: CopyPlayer) =>
    new Promise((_, reject) => {
      copy.of.push(url);
      copy.fail = () => reject(new Error());
      // Begins at once if the video is already wanted, otherwise when `play` makes it so. This
      // works because `isWanted` reads an observable field.
      const begin = when(player.isWanted, () => {
        copy.isRunning = true;
        player.onTranscoding(true);
      });
      // Drops the wait along with its source. Otherwise a later `play` would also start the
      // conversion of a source that was unloaded.
      source.add(begin);
      source.add(() => (copy.isRunning = false));
    }),
}));

const rescue = vi.hoisted(() => ({ suspects: [] as Suspect[] }));
vi.mock("./Rescue", () => ({
  Rescue: class {
    constructor(private readonly player: PlayerCore) {}
    /**
     * Gives up synchronously, without asking a server, so a failed player that was wanted reads
     * "failed" right after the error.
     */
    begin(suspect: Suspect) {
      rescue.suspects.push(suspect);
      this.player.giveUp();
    }
    forget = () => {};
    end = () => {};
  },
}));

const ONE = "http://media.test/one.mp4";
const TWO = "http://media.test/two.mp4";
const PLAYLIST = "http://media.test/three.m3u8?key=1";

/**
 * Has no `duration` and no `videoHeight`, so PlayerCore keeps both duration and aspect at 0 here.
 */
class FakeVideo extends EventTarget {
  readonly HAVE_NOTHING = 0;
  readonly HAVE_CURRENT_DATA = 2;
  readonly HAVE_FUTURE_DATA = 3;
  readonly NETWORK_IDLE = 1;
  /**
   * Differs from `NETWORK_IDLE`, so an element with `readyState` 0 counts as "loading" and not as
   * "paused".
   */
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
  played: Pick<TimeRanges, "length" | "start" | "end"> = { length: 0, start: Number, end: Number };
  /**
   * With no frames ever counted, the check for a missing picture depends on `videoWidth` and the
   * time since the last seek.
   */
  getVideoPlaybackQuality = () => ({ totalVideoFrames: 0 });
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
  /**
   * Clears the error, as a conversion needs: the `play` event after the reload would otherwise
   * meet the old error and fail the copy. `currentTime` stays as it is.
   */
  load() {
    Object.assign(this, { readyState: 0, paused: true, ended: false, error: null });
  }
  /**
   * Being async, it turns the exception into a rejected promise, which is what PlayerCore catches.
   * Without a refusal, `paused` changes before `play` returns, so tests can check it at once.
   */
  async play() {
    if (this.allows === "nothing" || (this.allows === "silence" && !this.muted))
      throw new DOMException("", "NotAllowedError");
    this.paused = false;
    this.tell("play");
  }
  /**
   * The event fires before this returns, so PlayerCore must clear its wish to play before it
   * pauses the element. Otherwise it would take its own pause for one from outside.
   */
  pause() {
    if (this.paused) return;
    this.paused = true;
    this.tell("pause");
  }
  /**
   * Sets the fields before dispatching, because the listeners read the element and not the event.
   */
  tell(event: string, change: Partial<FakeVideo> = {}) {
    Object.assign(this, change);
    this.dispatchEvent(new Event(event));
  }
}

function newPlayer() {
  const video = new FakeVideo();
  return { video, player: new PlayerCore(video as unknown as HTMLVideoElement) };
}

/**
 * Real time for pending promises, such as the import of hls.js or a refused `play`, to finish.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

function turn(visibilityState: string) {
  page.visibilityState = visibilityState;
  page.dispatchEvent(new Event("visibilitychange"));
}

// The mocks reach these arrays through their objects, so replacing the arrays is enough.
// `copy.isRunning`, `touch` and `sound` aren't reset.
beforeEach(() => {
  stream.loaded = [];
  copy.of = [];
  rescue.suspects = [];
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
  // `readyState` 2 gives "stalled" only because the step to 0.2 seconds has set `hasMoved`. Before
  // that, `readyState` 1 still gives "loading".
  expect(seen).toEqual(["loading", "loading", "playing", "playing", "stalled", "ended"]);
  expect(player).toMatchObject({ hasMoved: true, position: 0.2 });
});

test("a stream that was replaced while its player loaded never starts", async () => {
  const { video, player } = newPlayer();
  player.open(PLAYLIST);
  player.play();
  // Ends the playlist's source while hls.js is still being imported, so the import finds nothing
  // left to start.
  player.open(TWO);
  await settle();
  expect(stream.loaded).toEqual([]);
  expect(video).toMatchObject({ src: TWO, paused: true });

  // Shows that the playlist does load if nothing replaces it, so the empty list above has a
  // meaning.
  player.open(PLAYLIST);
  await settle();
  expect(stream.loaded).toEqual([PLAYLIST]);
});

test("a late refusal of the former video doesn't mute the new one", async () => {
  const { video, player } = newPlayer();
  video.allows = "silence";
  player.open(ONE);
  player.play();
  // The refusal arrives after this. By then the new video is wanted too, so only the ended source
  // tells that the refusal belongs to the former one.
  player.open(TWO);
  video.allows = "sound";
  player.play();
  await settle();
  expect(video).toMatchObject({ muted: false, paused: false });
});

test("taps while a video loads ask for its start, not for a pause", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  // The state is still "loading", which doesn't count as playing, so both taps lead to `play`.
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
] as const)(
  "gives the sound back after a touch, where the browser allowed only %s before",
  async (allows, element) => {
    const { video, player } = newPlayer();
    video.allows = allows;
    player.open(ONE);
    video.tell("canplay", { readyState: 4 });
    player.play();
    await settle();
    expect(video).toMatchObject(element);
    // For "silence" the second, muted attempt succeeds. For "nothing" it is refused as well, and
    // the player stops.
    expect(player.wasStopped).toBe(video.paused);
    expect(sound.isHeldBack).toBe(true);

    video.allows = "sound";
    player.pause();
    // `play` gives the sound back before it starts, so this attempt is unmuted again.
    player.play();
    await settle();
    expect(video).toMatchObject({ paused: false, muted: false });
    expect(sound.isHeldBack).toBe(false);
  },
);

test("pauses in the background, and goes on only if it is still wanted", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  // The element pauses but the wish to play remains, since PlayerCore ignores pause events in the
  // background.
  turn("hidden");
  expect(video.paused).toBe(true);
  turn("visible");
  expect(video.paused).toBe(false);

  turn("hidden");
  // Changes no more than the wish, as the element is already paused. That is enough to keep it
  // paused on return.
  player.pause();
  turn("visible");
  expect(video.paused).toBe(true);
});

test("tells a pause by a headset from one by the app", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  player.pause();
  expect(player.wasStopped).toBe(false);
  player.play();
  // Bypasses the player, as a headset does: the pause arrives while the video is still wanted.
  video.pause();
  expect(player).toMatchObject({ wasStopped: true, isWanted: false });
  player.open(TWO);
  expect(player.wasStopped).toBe(false);
});

test("continues without sound if the browser stops it because of the sound before the first touch", () => {
  touch.hasBeenActive = false;
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  video.pause();
  expect(video).toMatchObject({ paused: false, muted: true });
  // The video is already muted, so silence can't help any more and the player stops.
  video.pause();
  expect(player.wasStopped).toBe(true);
  // Puts back the shared state, or later tests would start untouched and muted.
  touch.hasBeenActive = true;
  sound.giveBack();
});

test("pauses another player's video when it starts", () => {
  const [first, second] = [newPlayer(), newPlayer()];
  for (const { player } of [first, second]) {
    player.open(ONE);
    player.play();
  }
  expect([first.video.paused, second.video.paused]).toEqual([true, false]);
});

test("retries after a failure, from the position at which the video had stopped", async () => {
  const { video, player } = newPlayer();
  player.open(PLAYLIST);
  player.play();
  await settle();
  video.tell("timeupdate", { readyState: 4, currentTime: 7 });
  stream.fail();
  expect(player).toMatchObject({ state: "failed", hasMoved: false });

  // `FakeVideo.load` keeps the time, so this makes sure that the 7 comes from the player's own
  // position.
  video.currentTime = 0;
  player.togglePlay();
  await settle();
  expect(stream.loaded).toEqual([PLAYLIST, PLAYLIST]);
  expect(video).toMatchObject({ currentTime: 7, paused: false });
});

test("late events neither start nor change a closed player", async () => {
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

/**
 * Code 3 leads straight to a conversion. Code 4 may also mean a file that didn't load, so it goes
 * to `Rescue` first, and code 2 blames the line.
 */
const ABORTED = { code: 2 };
const UNDECODED = { code: 3 };
const UNSUPPORTED = { code: 4 };

const report = (
  readyState: number,
  currentTime: number,
  videoWidth: number,
  ...ranges: [start: number, end: number][]
) => ({
  readyState,
  currentTime,
  videoWidth,
  played: {
    length: ranges.length,
    // `played` offers its ranges through functions, as the TimeRanges of a real element do.
    start: (index: number) => ranges[index]![0],
    end: (index: number) => ranges[index]![1],
  },
});

test.each<[string, string, object, string[], Suspect[]]>([
  ["can't be decoded", ONE, UNDECODED, [ONE], []],
  ["isn't supported, or didn't come", ONE, UNSUPPORTED, [], ["line or file"]],
  ["breaks off", ONE, ABORTED, [], ["line"]],
  ["is a stream", `${ONE}?as=.m3u8`, UNSUPPORTED, [], ["line"]],
])(
  "converts a video only if the browser can't decode it: one that %s",
  (_, url, error, of, suspects) => {
    const { video, player } = newPlayer();
    player.open(url);
    player.play();
    video.tell("error", { error });
    expect(copy.of).toEqual(of);
    expect(rescue.suspects).toEqual(suspects);
    player.close();
  },
);

/** What `<video>` elements report in Chromium 156, except for the last case. A number is a seek. */
test.each<[string, (number | Partial<FakeVideo>)[], string[]]>([
  [
    "goes on where it was",
    [
      5.6,
      report(0, 5.6, 0, [0, 5.6]),
      report(1, 5.6, 540, [0, 5.6]),
      report(4, 5.61, 540, [0, 5.61]),
      report(4, 6.353, 540, [0, 6.353]),
    ],
    [],
  ],
  [
    "goes on without its picture",
    [
      5.6,
      report(0, 5.6, 0, [0, 5.6]),
      report(1, 5.6, 0, [0, 5.6]),
      report(4, 5.667, 0, [0, 5.667]),
      report(4, 6.347, 0, [0, 6.347]),
      report(4, 8.851, 0, [0, 8.851]),
    ],
    [ONE],
  ],
  [
    "is without its picture also elsewhere",
    [
      report(1, 0, 0),
      report(4, 0.215, 0, [0, 0.215]),
      5.6,
      report(4, 5.6, 0, [0, 0.282], [5.6, 5.6]),
      report(4, 6.349, 0, [0, 0.282], [5.6, 6.349]),
      report(4, 8.853, 0, [0, 0.282], [5.6, 8.853]),
    ],
    [ONE],
  ],
  ["shows its picture late", [report(4, 2.2, 0, [0, 2.2]), report(4, 3.6, 540, [0, 3.6])], []],
])("converts a video that plays without its picture: one that %s", (_, course, copied) => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  // The 3 seconds count from the last seek. After a seek to 5.6, a report at 6.347 is too early
  // and one at 8.851 converts. Counted from 0, the first report at 5.6 would already convert a
  // good video.
  for (const step of course) {
    if (typeof step === "number") player.seek(step);
    else video.tell("timeupdate", step);
  }
  expect(copy.of).toEqual(copied);
  player.close();
});

test("fails if the video can't be converted, and retries with the original", async () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  video.tell("error", { error: UNDECODED });
  // The error came from the file, not from a missing picture, so there is no sound to go on with
  // and the player fails.
  copy.fail();
  await settle();
  expect(player).toMatchObject({ state: "failed", isCompatTranscoding: false });
  player.togglePlay();
  expect(copy.of).toEqual([ONE]);
  expect(video).toMatchObject({ src: ONE, paused: false });
});

test("goes on with the sound of a video that can't be converted", async () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  video.tell("timeupdate", { currentTime: 3.1, videoWidth: 0 });
  copy.fail();
  await settle();
  // Far beyond the 3 seconds and still without a picture. Only the note that the original plays as
  // sound alone prevents a second conversion.
  video.tell("timeupdate", { currentTime: 7, videoWidth: 0 });
  expect(copy.of).toEqual([ONE]);
  expect(video).toMatchObject({ src: ONE, paused: false });
  player.close();
});

test("doesn't convert a good video that only failed to load ahead of time", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  // Nobody wants the video yet, so the first error just unloads it, without `Rescue`. The second
  // meets an ended source and is ignored.
  for (let time = 0; time < 2; time++) video.tell("error", { error: UNSUPPORTED });
  player.play();
  expect(copy.of).toEqual([]);
  expect(video).toMatchObject({ src: ONE, paused: false });
});

test("ends a conversion when another video plays", () => {
  const { video, player } = newPlayer();
  player.open(ONE);
  player.play();
  video.tell("error", { error: UNDECODED });
  player.pause();
  expect(copy.isRunning).toBe(true);

  const other = newPlayer().player;
  other.open(TWO);
  other.play();
  // Giving way reloads the copy after clearing the wish to play, so the new conversion waits until
  // `play`.
  expect(copy.isRunning).toBe(false);
  player.play();
  expect(copy.isRunning).toBe(true);
});
