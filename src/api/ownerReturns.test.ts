/*
 * Checks who ends the wait of `ownerReturns`, by changing the session directly.
 */
import { expect, it } from "vitest";
import { ownerReturns } from "./ownerReturns";
import { session } from "./Session";

it.each([
  ["the owner", "lin", "lin", true],
  ["somebody else", "lin", "chen", false],
  ["anybody, as after a reload", undefined, "chen", true],
])("looks whether it is %s who signs in", async (_, ownerId, id, goesOn) => {
  // Signs out first, so that only the later sign-in can end the wait.
  session["become"](undefined);
  session.ownerId = ownerId;
  let isBack = false;
  void ownerReturns(new AbortController().signal).then(() => (isBack = true));
  session["become"]({ token: "t", user: { id } });
  // Lets pending promise callbacks run before `isBack` is read.
  await new Promise(setImmediate);
  expect(isBack).toBe(goesOn);
});
