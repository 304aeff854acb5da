/*
 * Builds a past for the sample wallets, check-ins and lottery by replaying events through the real
 * services. Helpers such as pay and draw only describe an event; addSampleEconomy sorts them all
 * by age and runs each on a Backend that shares the store but has its clock set back to that
 * moment. Records thus carry old dates, and each balance results from what happened before.
 */
import { Backend } from "../Backend";
import { COST_PER_DRAW, PRIZES } from "../economy/Lottery";
import { residentNamed, SAMPLE_PEOPLE } from "./people";

const [lin, chen, su] = SAMPLE_PEOPLE;
const DAY_MS = 24 * 60 * 60_000;

interface Event {
  readonly daysAgo: number;
  /**
   * Gets a Backend whose clock stands at the event's time; using the outer one would date the
   * record today.
   */
  readonly happen: (then: Backend) => void;
}

/**
 * A negative amount is spent, a positive one received. The recharge of 550 comes before the first
 * spending, so there are points to take from.
 */
const PAYMENTS: readonly Event[] = [
  pay(41.31, 550, "充值积分"),
  pay(40.42, -20, "生成图片"),
  pay(38.87, -20, "生成图片"),
  pay(38.86, 20, "生成失败退还"),
  pay(33.2, -60, "生成视频"),
  exchange(30.55, 2),
  pay(26.37, -60, "生成视频"),
  pay(24.71, 300, "售出「长街灯火」"),
  pay(21.12, -120, "购买「雨夜来客」"),
  pay(19.44, -20, "生成图片"),
  pay(16.63, 300, "售出「长街灯火」"),
  pay(12.28, -60, "生成视频"),
  pay(10.9, -20, "生成图片"),
  exchange(9.51, 3),
  pay(8.34, -60, "生成视频"),
];

/**
 * Days ago, one check-in each. Gaps end a run: 42 to 36 are seven days in a row, then 35 is
 * missing.
 */
const CHECK_INS = [
  42, 41, 40, 39, 38, 37, 36, 34, 33, 32, 31, 28, 27, 26, 25, 24, 23, 22, 19, 18, 17, 14, 13, 12,
  11, 10, 7, 6, 5, 2, 1,
];

const TASKS = [
  { daysAgo: 40.2, title: "观看视频3个", reward: 60 },
  { daysAgo: 32.4, title: "点赞3条圈子内容", reward: 15 },
  { daysAgo: 26.1, title: "完播1个视频", reward: 50 },
  { daysAgo: 18.3, title: "观看视频3个", reward: 60 },
  { daysAgo: 13.4, title: "在圈子里发布有效评论", reward: 15 },
  { daysAgo: 6.2, title: "收藏1个内容", reward: 15 },
  { daysAgo: 1.4, title: "观看视频发布有效评论", reward: 30 },
];

const LIN_DRAWS = [
  [39.6, "50学识值"],
  [36.3, "10-50随机学识值"],
  [34.7, "100学识值"],
  [31.7, "50学识值"],
  [27.4, "10-50随机学识值"],
  [24.1, "历史人物盲盒"],
  [22.6, "50学识值"],
  [17.5, "200学识值"],
  [13.8, "10-50随机学识值"],
  [11.2, "50学识值"],
  [6.6, "100学识值"],
  [4.6, "50学识值"],
  [1.7, "文物复刻摆件"],
] as const;

const WINNERS = [
  [8.3, "老方的厨房", "50学识值"],
  [7.4, "舟山小鱼", "一套博物馆联名周边"],
  [6.9, "何以秋", "100学识值"],
  [5.8, "橘子汽水", "10-50随机学识值"],
  [5.1, "南山不远", "智能运动手表"],
  [4.3, "半亩茶田", "50学识值"],
  [3.9, "顾小北", "200学识值"],
  [3.2, "阿禾", "历史人物盲盒"],
  [2.6, "一只江湖猫", "10-50随机学识值"],
  [1.9, "江南的阿远", "100学识值"],
  [1.2, "许知夏", "苹果AirPods耳机"],
] as const;

/**
 * The order here matters only for events of the same age, as they are sorted later. The first
 * person's welcome, at 43 days, precedes the oldest check-in at 42.
 */
const EVENTS: readonly Event[] = [
  ...PAYMENTS,
  ...CHECK_INS.map((daysAgo) => ({
    daysAgo,
    happen: ({ checkIns }: Backend) => void checkIns.checkIn(lin.id),
  })),
  ...TASKS.map(({ daysAgo, title, reward }) => ({
    daysAgo,
    happen: ({ wallet }: Backend) =>
      void wallet.earn(lin.id, "knowledge", reward, `每日任务：${title}`),
  })),
  ...LIN_DRAWS.map(([daysAgo, prize]) => draw(daysAgo, lin.id, prize)),
  ...WINNERS.flatMap(([daysAgo, name, prize]) => {
    const { id } = residentNamed(name);
    // The welcome comes a day before the draw, at 9.3 days for a draw at 8.3, so that there is
    // knowledge to pay with.
    return [welcome(daysAgo + 1, id, 200), draw(daysAgo, id, prize)];
  }),
  welcome(43, lin.id, 200),
  welcome(7, chen.id, 500),
  welcome(7, su.id, 20),
  ...[
    { id: lin.id, points: 2000 },
    { id: chen.id, points: 600 },
    { id: su.id, points: 50 },
  ].map(({ id, points }) => ({
    daysAgo: 7,
    // Tops the balance up to a target instead of adding a fixed sum: with 450 points and a target
    // of 2000 it earns 1550. The balance has to be read when the event runs, not when it is built.
    // All entries of PAYMENTS are older than these 7 days, so none of them shifts the result.
    happen: ({ wallet }: Backend) =>
      void wallet.earn(id, "points", points - wallet.balance(id, "points"), "创作激励"),
  })),
];

export function addSampleEconomy({ store, clock }: Backend): void {
  // Oldest first, so that earnings are there before they are spent. The sort is stable: events of
  // equal age keep their order in the list.
  for (const { daysAgo, happen } of EVENTS.toSorted((a, b) => b.daysAgo - a.daysAgo))
    happen(new Backend(store, () => clock() - daysAgo * DAY_MS));
}

function pay(daysAgo: number, points: number, reason: string): Event {
  return {
    daysAgo,
    happen({ wallet }) {
      // The wallet takes a positive amount, so -20 is spent as 20. Among the positive ones the
      // exact reason decides between a recharge and earnings; rewording it in PAYMENTS would
      // change the path.
      if (points < 0) wallet.spend(lin.id, "points", -points, reason);
      else if (reason === "充值积分") wallet.recharge(lin.id, points, reason);
      else wallet.earn(lin.id, "points", points, reason);
    },
  };
}

function exchange(daysAgo: number, ruleId: number): Event {
  return {
    daysAgo,
    happen: ({ exchanges }) => void exchanges.exchange(lin.id, ruleId),
  };
}

function welcome(daysAgo: number, accountId: string, knowledge: number): Event {
  return {
    daysAgo,
    happen: ({ wallet }) => void wallet.earn(accountId, "knowledge", knowledge, "新人礼包"),
  };
}

function draw(daysAgo: number, accountId: string, prizeName: string): Event {
  // The name must match one in PRIZES to the letter; the exclamation mark checks nothing when the
  // code runs.
  const prize = PRIZES.find(({ name }) => name === prizeName)!;
  return {
    daysAgo,
    happen({ lottery, wallet }) {
      // The prize is fixed in advance, so the cost is taken here and the prize awarded directly,
      // with no chance involved.
      wallet.spend(accountId, "knowledge", COST_PER_DRAW, "抽奖");
      lottery.award(accountId, prize);
    },
  };
}
