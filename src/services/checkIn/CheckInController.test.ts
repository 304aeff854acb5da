/*
 * Runs the shared controller against the test server with a clock set by hand. Each test starts
 * five minutes before a midnight in China, signed in and able to check in, so moving on by a day
 * crosses exactly one midnight.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { useTestServer } from "../../api/testServer";
import { Scope } from "../../kernel/Scope";
import { ownBalance } from "../ownBalance";
import { checkIn } from "./CheckInController";

const DAY_MS = 24 * 60 * 60_000;
/** Five minutes before midnight in China. */
const FIRST_EVENING = Date.parse("2026-03-01T23:55:00+08:00");

const server = useTestServer({ samples: "people" });
let scope: Scope;
let months = 0;

beforeEach(async () => {
  // `setTimeout` stays real, so whatever waits on it still goes on while the date stands still.
  vi.useFakeTimers({ toFake: ["Date", "setInterval", "clearInterval"] });
  // The server goes by the same clock, and still knows the check-ins of former tests.
  vi.setSystemTime(FIRST_EVENING + months++ * 30 * DAY_MS);
  await server.signIn(0);
  scope = new Scope();
  checkIn.follow(scope);
  void checkIn.refresh();
  await vi.waitFor(() => expect(checkIn.canCheckIn).toBe(true));
});

afterEach(() => {
  // The controller outlives the tests; ending the scope stops it from following the person and the
  // day for a finished test.
  scope.end();
  vi.useRealTimers();
});

it("pays seven days in a row and starts anew on the eighth, each midnight without a reload", async () => {
  const rewards = [];
  for (let day = 1; day <= 8; day++) {
    // On the eighth day the row begins again, so day 1 is current.
    expect(checkIn.days.find(({ isCurrent }) => isCurrent)?.day).toBe(day === 8 ? 1 : day);
    rewards.push(await checkIn.checkIn());
    expect(checkIn).toMatchObject({ canCheckIn: false, continuousDays: day === 8 ? 1 : day });
    vi.advanceTimersByTime(DAY_MS);
    await vi.waitFor(() => expect(checkIn.canCheckIn).toBe(true));
  }
  expect(rewards).toEqual([100, 200, 100, 100, 100, 100, 400, 100]);
  // The first seven days bring 1100, and the eighth adds the 100 of a first day.
  expect(ownBalance.knowledge).toBe(1200);
});

it("allows the next day's check-in even if the server can't be reached", async () => {
  await checkIn.checkIn();
  await server.fail({ path: "/api/v1/user/checkin/info", status: 503 });
  vi.advanceTimersByTime(DAY_MS);
  // Expected at once, without `waitFor`: yesterday's mark is cleared before the request goes out.
  expect(checkIn.canCheckIn).toBe(true);
});

it("marks no day and takes no check-in until the server has answered", async () => {
  await server.fail({ path: "/api/v1/user/checkin/info", status: 503 });
  await server.signIn(1);
  await vi.waitFor(() => expect(checkIn.error).toBeDefined());
  expect(checkIn.canCheckIn).toBe(false);
  // Unlike a guest, a signed-in person with no answer yet has no current day.
  expect(checkIn.days.some(({ isCurrent }) => isCurrent)).toBe(false);
  await vi.waitFor(async () => {
    await checkIn.refresh();
    expect(checkIn.canCheckIn).toBe(true);
  });
});

it("shows nobody another person's check-ins, and the reward even if its answer was lost", async () => {
  await checkIn.checkIn();
  await server.signIn(1);
  // Also checked without waiting, so the old count must go with the change of person and not with
  // the next answer.
  expect(checkIn.continuousDays).toBe(0);
  await vi.waitFor(() => expect(checkIn.canCheckIn).toBe(true));

  // The server does the check-in but its answer gets lost. The 100 then comes from the list of
  // days, after a refresh has shown that the person is checked in.
  await server.fail({ path: "/api/v1/user/checkin", lose_answer: true });
  expect(await checkIn.checkIn()).toBe(100);
  expect(checkIn.isCheckedInToday).toBe(true);
});
