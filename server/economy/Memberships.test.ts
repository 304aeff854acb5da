import { expect, it } from "vitest";
import { Memberships } from "./Memberships";
import { openStore } from "../store";

it("adds to what is left of a tier, and falls back to the lower one when the higher ends", () => {
  let now = Date.parse("2025-05-31T15:00+08:00");
  const memberships = new Memberships(openStore(), () => now);
  const current = () => {
    const { tier, expiresAt } = memberships.current("a") ?? {};
    return [tier, expiresAt && new Date(expiresAt).toISOString()];
  };

  memberships.extend("a", "pro", 3);
  expect(current()).toEqual(["pro", "2025-08-30T16:00:00.000Z"]);
  memberships.extend("a", "pro", 1);
  memberships.extend("a", "enterprise", 1);
  expect(current()).toEqual(["enterprise", "2025-06-30T16:00:00.000Z"]);
  now = Date.parse("2025-07-02");
  expect(current()).toEqual(["pro", "2025-09-30T16:00:00.000Z"]);
  now = Date.parse("2025-10-02");
  expect(memberships.current("a")).toBeUndefined();
});
