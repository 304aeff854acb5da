/*
 * Feeds made-up refusals to `pointsShortfall` to pin down which replies yield counts and which
 * failures it passes over.
 */
import { expect, it } from "vitest";
import { ApiError } from "./ApiError";
import { pointsShortfall } from "./pointsShortfall";

// `Need_Points` is found despite its capitals, and "1,200" becomes 1200. An object under `balance`
// is no count, so the outer 7 wins.
it.each([
  ["deep inside, as a text", { a: { b: { Need_Points: "1,200" } } }, 1200, undefined],
  ["after an object of the same name", { x: { balance: {}, points: 1 }, points: 7 }, undefined, 7],
  ["nowhere", { required_points: "many" }, undefined, undefined],
])("finds the counts of a refusal %s", (_, reply, requiredPoints, currentPoints) => {
  const failure = new ApiError("您的余额不足", 400, reply);
  expect(pointsShortfall(failure)).toEqual({ requiredPoints, currentPoints });
});

it("is nothing for other failures", () => {
  expect(pointsShortfall(new ApiError("生成失败", 400, { points: 3 }))).toBeUndefined();
});
