/*
 * Runs a real Rescue on a plain object in place of a player, with a fake clock and a fake `fetch`.
 * `status` and `isOnline` decide how the server answers, and `pass` moves the clock, which also
 * drives the check that Rescue makes every second. `done` lists each reload or surrender with the
 * seconds since the start.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { Rescue, type Suspect, type Trouble } from "./Rescue";

const SIGNED = "http://media.test/one.mp4?signature=old";
const FRESH = "http://media.test/one.mp4?signature=new";

let status = 200;
let isOnline = true;

beforeEach(() => {
  // Must come before a Rescue is created, so that its timers run on the fake clock.
  vi.useFakeTimers();
  vi.stubGlobal("addEventListener", () => {});
  vi.stubGlobal("navigator", { onLine: true });
  vi.stubGlobal("fetch", async () => {
    if (!isOnline || status === 0) throw new TypeError();
    return { status, body: null };
  });
  [status, isOnline] = [200, true];
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

function patient(renew?: () => Promise<string>) {
  const start = Date.now();
  const done: [string, number][] = [];
  const note = (deed: string) => done.push([deed, (Date.now() - start) / 1000]);
  // The time and the loaded ranges stand still, so after the first check Rescue sees no progress
  // unless a test makes some.
  const player = {
    video: Object.assign(new EventTarget(), {
      currentTime: 3,
      buffered: { length: 0 },
    }) as unknown as HTMLVideoElement,
    url: SIGNED,
    isWanted: true,
    hasMoved: true,
    isCompatTranscoding: false,
    renew,
    needsCopy: false,
    trouble: undefined as Trouble,
    setTrouble: (trouble: Trouble) => void (player.trouble = trouble),
    reload: (url: string) => note(url),
    giveUp: () => note("gave up"),
  };
  const rescue = new Rescue(player);
  return { player, rescue, done };
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

test.each([403, 410])("gets one fresh address for one that is refused with %i", async (refusal) => {
  status = refusal;
  const { rescue, done } = patient(async () => FRESH);
  await rescue.begin();
  // The first call has used up `renew`, so a second refusal ends in giving up.
  await rescue.begin();
  expect(done).toEqual([
    [FRESH, 0],
    ["gave up", 0],
  ]);
});

test.each<[string, number, Suspect]>([
  ["isn't there", 404, "line"],
  ["can't even be converted", 206, "file"],
])("gives up at once on a video that %s", async (_, reply, suspect) => {
  status = reply;
  const { rescue, done } = patient();
  await rescue.begin(suspect);
  expect(done).toEqual([["gave up", 0]]);
});

test("tries a failing server three times, with growing pauses", async () => {
  status = 500;
  const { rescue, done } = patient();
  for (let failure = 0; failure < 4; failure++) {
    void rescue.begin();
    await pass(5);
  }
  // Failures at 0, 5 and 10 seconds wait 1, 2 and 4 seconds. The fourth, at 15, finds no pause
  // left.
  expect(done).toEqual([
    [SIGNED, 1],
    [SIGNED, 7],
    [SIGNED, 14],
    ["gave up", 15],
  ]);
});

test("converts a video only if the browser refuses it twice in a row although the server has it", async () => {
  const { player, rescue, done } = patient();
  // The 500 in between clears the suspicion raised by the first 206. Only the third and the fourth
  // reply are two in a row, and the fourth reloads without a pause.
  for (const reply of [206, 500, 206]) {
    status = reply;
    void rescue.begin("line or file");
    await pass(5);
    expect(player.needsCopy).toBe(false);
  }
  await rescue.begin("line or file");
  expect(player.needsCopy).toBe(true);
  expect(done).toEqual([1, 7, 14, 15].map((second) => [SIGNED, second]));
});

test("waits for a lost connection as long as it takes", async () => {
  isOnline = false;
  const { rescue, done } = patient();
  void rescue.begin();
  // Waiting for the network uses up none of the three tries.
  await pass(600);
  expect(done).toEqual([]);
  isOnline = true;
  await pass(10);
  expect(done.map(([deed]) => deed)).toEqual([SIGNED]);
});

test("reloads a video that stops without an error", async () => {
  const { player, done } = patient();
  await pass(14);
  player.video.currentTime++;
  // The first check always counts as progress, and so does the one at 15 seconds. At 29 seconds
  // the silence has lasted 14, one short of a reload.
  await pass(15);
  expect(done).toEqual([]);
  await pass(3);
  expect(done.map(([deed]) => deed)).toEqual([SIGNED]);
});

test("gives up on a video that the person no longer wants", async () => {
  status = 500;
  const { player, rescue, done } = patient();
  void rescue.begin();
  // The wish is checked again after the pause, so the reload turns into giving up.
  player.isWanted = false;
  await pass(60);
  expect(done.map(([deed]) => deed)).toEqual(["gave up"]);
});

test("says why a video doesn't come, until more of it is loaded", async () => {
  const { player } = patient();
  await pass(5);
  expect(player.trouble).toBeUndefined();
  // The wait starts after the first check, so it is 4 at 5 seconds and 9 at 10, past the limit of
  // 8.
  await pass(5);
  expect(player.trouble).toBe("late");
  vi.stubGlobal("navigator", { onLine: false });
  await pass(1);
  expect(player.trouble).toBe("offline");
  // Progress resets the wait to 0, which clears the trouble even though the browser still says it
  // is offline.
  player.video.dispatchEvent(new Event("progress"));
  await pass(1);
  expect(player.trouble).toBeUndefined();
});
