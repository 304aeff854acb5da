/*
 * Moves a settable clock through days in China and checks the days counted before each check-in
 * together with its reward.
 */
import { expect, it } from "vitest";
import { CheckIns } from "./CheckIns";
import { openStore } from "../store";
import { Wallet } from "./Wallet";

it("rewards days in a row by the calendar of China, from 1 again after a gap or a full cycle", () => {
  let now = 0;
  const clock = () => now;
  const store = openStore();
  const checkIns = new CheckIns(store, clock, new Wallet(store, clock));
  const checkInAt = (time: string) => {
    now = Date.parse(`${time}+08:00`);
    return [checkIns.daysInCycle("a"), checkIns.checkIn("a")];
  };

  // Only a minute apart, yet midnight in China lies between, so the second is day 2 and pays 200.
  expect(checkInAt("2025-12-01T23:59")).toEqual([0, 100]);
  expect(checkInAt("2025-12-02T00:00")).toEqual([1, 200]);
  expect(() => checkInAt("2025-12-02T23:59")).toThrow("今日已签到");
  expect(checkInAt("2025-12-04T12:00")).toEqual([0, 100]);
  // These are days 2 to 6 of the cycle, so 10 December is day 7.
  for (const day of [5, 6, 7, 8, 9]) checkInAt(`2025-12-0${day}T12:00`);
  expect(checkInAt("2025-12-10T12:00")).toEqual([6, 400]);
  expect(checkInAt("2025-12-11T12:00")).toEqual([0, 100]);
});
