import type { RechargePackage } from "../../api/orders";

export const FIRST_RECHARGE = 2;
const DAILY = 1;

const usual = (ruleId: number, price: number, points: number, type = DAILY): RechargePackage => ({
  ruleId,
  price,
  expectPoints: points,
  points,
  type,
});

/** Stand in for the server's packages. Only those that the server offers can be ordered. */
export const USUAL_PACKAGES: readonly RechargePackage[] = [
  usual(0, 2, 20, FIRST_RECHARGE),
  usual(1, 9.9, 100),
  usual(2, 19.9, 220),
  usual(3, 49.9, 550),
  usual(4, 99.9, 1120),
  usual(5, 149, 1700),
  usual(6, 299, 3450),
];
