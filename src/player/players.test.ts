import { expect, test, vi } from "vitest";
import { players } from "./players";

vi.mock("./PlayerCore", () => ({
  PlayerCore: class {
    url = "";
    video = {};
    setMuted = () => {};
    open = (url: string) => (this.url = url);
    close = () => (this.url = "");
  },
}));

test("never has more than five players: the page that got its own first has to return it", () => {
  const made = new Set<object>();
  const recalled: number[] = [];
  for (let page = 0; page < 8; page++) {
    const player = players.take(`video ${page}`, () => {
      recalled.push(page);
      players.give(player);
    });
    made.add(player);
  }
  // Pages 0 to 4 get new players. Pages 5, 6 and 7 each call back the longest-lent one, from pages
  // 0, 1 and 2.
  expect(made.size).toBe(5);
  expect(recalled).toEqual([0, 1, 2]);
});

test("hands over the player that has prepared the video", () => {
  players.prepare("tapped");
  const other = players.take("other", () => players.give(other));
  const tapped = players.take("tapped", () => players.give(tapped));
  expect([other.url, tapped.url]).toEqual(["other", "tapped"]);
  // Taking the prepared player has emptied `ready`, so the same address gets another player now.
  expect(players.take("tapped", () => {})).not.toBe(tapped);
});
