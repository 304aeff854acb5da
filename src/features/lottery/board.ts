/*
 * Puts the prizes into the fixed order of the board's cells by words in their names, and supplies
 * a set of nine to show before the server's have arrived.
 */
import type { LotteryPrize } from "../../api/lottery";

const PLACES = [
  "100学识值",
  "耳机",
  "盲盒",
  "周边",
  "200学识值",
  "摆件",
  "50学识值",
  "手表",
  "随机",
];

export function inBoardOrder(prizes: readonly LotteryPrize[]): readonly LotteryPrize[] {
  const left = [...prizes];
  const placed = PLACES.flatMap((word) => {
    // Each word takes at most one prize, and splice() removes it from the rest, so no prize is
    // placed twice. Those without a matching word follow at the end.
    const index = left.findIndex(({ name }) => name.includes(word));
    return index < 0 ? [] : left.splice(index, 1);
  });
  return [...placed, ...left];
}

/**
 * map() passes the index as the id, so the ids run from 0 to 8.
 */
const usual = (name: string, id: number): LotteryPrize => ({
  id,
  name,
  type: "physical",
  value: 0,
});

/** Shown while there are no prizes from the server. */
export const USUAL_PRIZES: readonly LotteryPrize[] = [
  "100学识值",
  "苹果AirPods耳机",
  "历史人物盲盒",
  "一套博物馆联名周边",
  "200学识值",
  "文物复刻摆件",
  "50学识值",
  "智能运动手表",
  "10-50随机学识值",
].map(usual);
