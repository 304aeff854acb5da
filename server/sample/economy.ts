import { Backend } from "../Backend";
import { PRIZES } from "../economy/Lottery";
import { SAMPLE_PEOPLE } from "./people";

const [lin, chen, su] = SAMPLE_PEOPLE;
const DAY_MS = 24 * 60 * 60_000;

const BALANCES = [
  { person: lin, points: 2000, knowledge: 1500 },
  { person: chen, points: 600, knowledge: 500 },
  { person: su, points: 50, knowledge: 20 },
];

/** How the first of them came to those points, the oldest first: days ago, how many, and why. */
const PAYMENTS = [
  [41.31, 600, "充值积分"],
  [40.42, -20, "生成图片"],
  [38.87, -20, "生成图片"],
  [38.86, 20, "生成失败退还"],
  [33.2, -60, "生成视频"],
  [30.55, 50, "500学识值兑换"],
  [26.37, -60, "生成视频"],
  [24.71, 300, "售出「长街灯火」"],
  [21.12, -120, "购买「雨夜来客」"],
  [19.44, -20, "生成图片"],
  [16.63, 300, "售出「长街灯火」"],
  [12.28, -60, "生成视频"],
  [10.9, -20, "生成图片"],
  [9.51, 100, "1000学识值兑换"],
  [8.34, -60, "生成视频"],
] as const;

/** The oldest first. */
const DRAWS = [
  { person: chen, prizeName: "历史人物盲盒" },
  { person: lin, prizeName: "50学识值" },
  { person: su, prizeName: "10-50随机学识值" },
  { person: lin, prizeName: "文物复刻摆件" },
  { person: chen, prizeName: "100学识值" },
];

/** Lets the sample people have lived a few days already. */
export function addSampleEconomy({ store, clock }: Backend): void {
  const daysAgo = (days: number) => new Backend(store, () => clock() - days * DAY_MS);

  for (const [days, points, reason] of PAYMENTS) {
    const { wallet } = daysAgo(days);
    if (points < 0) wallet.spend(lin.id, "points", -points, reason);
    else if (reason === "充值积分") wallet.recharge(lin.id, points, reason);
    else wallet.earn(lin.id, "points", points, reason);
  }
  const { wallet } = daysAgo(7);
  for (const { person, points, knowledge } of BALANCES) {
    wallet.recharge(person.id, points - wallet.balance(person.id, "points"), "充值积分");
    wallet.earn(person.id, "knowledge", knowledge, "新人礼包");
  }
  for (const [index, { person, prizeName }] of DRAWS.entries()) {
    const prize = PRIZES.find(({ name }) => name === prizeName)!;
    daysAgo(DRAWS.length + 1 - index).lottery.award(person.id, prize);
  }
  for (const days of [2, 1]) daysAgo(days).checkIns.checkIn(lin.id);
}
