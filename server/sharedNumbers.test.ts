/*
 * Checks that the app and the server agree on limits, prices, rewards and input rules, by
 * importing both sides and comparing them directly. Plain numbers and lists are compared as they
 * are. Where a rule is a function, as for passwords, names and prices, sample input is run through
 * it instead.
 */
import { expect, it } from "vitest";
import { MessageHomeSnapshot } from "../src/api/MessageHomeSnapshot";
import { LONGEST_TEXT } from "../src/chat/DmMessage";
import { PERIODS, TIERS } from "../src/features/member/tiers";
import { checkIn } from "../src/services/checkIn/CheckInController";
import { MOST_PICTURES as MOST_ADDED } from "../src/posts/publish/PublishRequest";
import { LONGEST_COMMENT as LONGEST_WRITTEN } from "../src/posts/comments/commentLimits";
import { LONGEST_NAME } from "../src/services/ownProfile";
import { priceIn as priceTyped } from "../src/ui/form/priceIn";
import { PasswordRule } from "../src/ui/PasswordRule";
import { CHECK_IN_REWARDS } from "./economy/CheckIns";
import { membershipOffer } from "./economy/moneyPrices";
import { Fields } from "./Fields";
import { priceIn } from "./market/priceIn";
import { NOTICE_KINDS } from "./messages/Notice";
import { checkPasswordRule } from "./people/passwords";
import { checkName } from "./people/profileRules";
import { MOST_PICTURES } from "./posts/newPostIn";
import { LONGEST_COMMENT } from "./routes/comments";
import { LONGEST_MESSAGE } from "./routes/live";

// The app and the server each have their own copy of these numbers.

it("numbers the kinds of notices as the app does", () => {
  // Each kind gets a different count, its place plus one, so two kinds in another order in the app
  // would swap their counts. The literal list also fixes the number of kinds at eight.
  const counts = NOTICE_KINDS.map((kind, index) => [kind, index + 1]);
  const snapshot = new MessageHomeSnapshot(Object.fromEntries(counts));
  expect(NOTICE_KINDS.map((_, type) => snapshot.countOf(type))).toEqual([1, 2, 3, 4, 5, 6, 7, 8]);
});

it("rewards a check-in as the app promises before it has asked", () => {
  expect(checkIn.days.map(({ reward }) => reward)).toEqual(CHECK_IN_REWARDS);
});

it("asks the prices that the app shows", () => {
  const offers = TIERS.flatMap((tier) =>
    tier.id === "free"
      ? []
      : Object.entries(tier.offers).map(([period, { price }]) => [tier.id, period, price] as const),
  );
  // Expects two paid tiers with all periods each. Without this, an empty list would pass the loop
  // below with nothing compared.
  expect(offers).toHaveLength(2 * Object.keys(PERIODS).length);
  for (const [tier, period, price] of offers)
    expect(membershipOffer(tier, period)?.yuan).toBe(price);
});

it("takes as many pictures in a post as the app lets people add", () => {
  expect(MOST_PICTURES).toBe(MOST_ADDED);
});

it("takes comments and messages as long as the app lets people write", () => {
  expect([LONGEST_COMMENT, LONGEST_MESSAGE]).toEqual([LONGEST_WRITTEN, LONGEST_TEXT]);
});

// The samples carry no expected outcome, since the app's rule decides it for each. The last two
// are 32 and 33 characters long.
it.each([
  "lantern7",
  "lantern",
  "12345678",
  "灯塔lantern7",
  "a1".repeat(16),
  "a1".repeat(16) + "a",
])("takes the password %s only if the app does", (password) => {
  const check = expect(() => checkPasswordRule(password));
  if (new PasswordRule().allows(password)) check.not.toThrow();
  else check.toThrow();
});

const priceOf = (price: unknown) => priceIn(new Fields({ price }));

it("takes the longest name and the highest price that the app lets people type", () => {
  // These take 1, 2 and 11 UTF-16 units but each looks like one character, so a server that
  // counted by `length` would refuse names that should fit.
  for (const character of ["名", "😀", "👨‍👩‍👧‍👦"]) {
    expect(() => checkName(character.repeat(LONGEST_NAME))).not.toThrow();
    expect(() => checkName(character.repeat(LONGEST_NAME + 1))).toThrow("2-32字符");
  }

  const prices = ["100000", "100000.01"];
  expect(prices.map(priceTyped)).toEqual([100_000, NaN]);
  expect([0, 0.01, 100_000].map(priceOf)).toEqual([0, 0.01, 100_000]);
  // In turn: finer than a hundredth, just above the highest price, and negative.
  for (const wrong of [0.001, 100_000.01, -1]) expect(() => priceOf(wrong)).toThrow("正确的价格");
});
