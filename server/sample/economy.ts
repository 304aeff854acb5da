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

  const { wallet } = daysAgo(7);
  for (const { person, points, knowledge } of BALANCES) {
    wallet.recharge(person.id, points, "充值积分");
    wallet.earn(person.id, "knowledge", knowledge, "新人礼包");
  }
  for (const [index, { person, prizeName }] of DRAWS.entries()) {
    const prize = PRIZES.find(({ name }) => name === prizeName)!;
    daysAgo(DRAWS.length + 1 - index).lottery.award(person.id, prize);
  }
  for (const days of [2, 1]) daysAgo(days).checkIns.checkIn(lin.id);
}
