/**
 * Lists what can be bought for yuan, and turns a buyer's choice into an offer with its title,
 * price and goods. Both look-ups return undefined for a choice that isn't in the tables, and take
 * the price from there, not from their caller.
 */
export type PaidTier = "pro" | "enterprise";

export interface Offer {
  readonly title: string;
  readonly yuan: number;
  readonly goods: Goods;
}

/**
 * The kind tells which other fields there are, so check it before reading them.
 */
export type Goods =
  | { readonly kind: "points"; readonly packageId: number; readonly points: number }
  | { readonly kind: "membership"; readonly tier: PaidTier; readonly months: number }
  | { readonly kind: "ware"; readonly wareId: string; readonly sellerId: string };

/** Each account can buy this package once. */
export const FIRST_PACKAGE = 0;

export const PACKAGES = [
  { id: FIRST_PACKAGE, yuan: 2, points: 20 },
  { id: 1, yuan: 9.9, points: 100 },
  { id: 2, yuan: 19.9, points: 220 },
  { id: 3, yuan: 49.9, points: 550 },
  { id: 4, yuan: 99.9, points: 1120 },
  { id: 5, yuan: 149, points: 1700 },
  { id: 6, yuan: 299, points: 3450 },
];

/**
 * The constant types let a found tier count as a PaidTier, though the look-up takes plain strings.
 */
const MEMBERSHIPS = [
  { tier: "pro", period: "month", months: 1, yuan: 99, title: "专业版会员 月付" },
  { tier: "pro", period: "quarter", months: 3, yuan: 268, title: "专业版会员 季付" },
  { tier: "pro", period: "year", months: 12, yuan: 999, title: "专业版会员 年付" },
  { tier: "enterprise", period: "month", months: 1, yuan: 499, title: "企业版会员 月付" },
  { tier: "enterprise", period: "quarter", months: 3, yuan: 1398, title: "企业版会员 季付" },
  { tier: "enterprise", period: "year", months: 12, yuan: 4999, title: "企业版会员 年付" },
] as const;

export function packageOffer(packageId: number): Offer | undefined {
  const found = PACKAGES.find(({ id }) => id === packageId);
  // Tests the entry and not its id, as 0 is a valid id. Id 4 gives "1120积分" for 99.9 yuan.
  if (!found) return undefined;
  const { yuan, points } = found;
  return { title: `${points}积分`, yuan, goods: { kind: "points", packageId, points } };
}

export function membershipOffer(tier: string, period: string): Offer | undefined {
  const found = MEMBERSHIPS.find((each) => each.tier === tier && each.period === period);
  if (!found) return undefined;
  const { title, yuan, months } = found;
  return { title, yuan, goods: { kind: "membership", tier: found.tier, months } };
}
