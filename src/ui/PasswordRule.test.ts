/*
 * Checks `PasswordRule.allows` at its levels and length limits.
 */
import { expect, it } from "vitest";
import { PasswordRule } from "./PasswordRule";

// `"a1".repeat(16)` has 32 characters, the most allowed. Level 5 has no entry, so only the length
// counts.
it.each([
  [0, "abcdefg1", true],
  [0, "ABCDEFG1", true],
  [0, "abcdef1", false],
  [0, "abcdefgh", false],
  [0, "12345678", false],
  [0, "a1".repeat(16), true],
  [0, `${"a1".repeat(16)}b`, false],
  [1, "ABCDEFG1", false],
  [1, "ABCDEFg1", true],
  [2, "ABCDEFg1", false],
  [2, "ABCDEFg1!", true],
  [5, " ".repeat(8), true],
])("at level %i, %j passes: %s", (level, password, passes) => {
  expect(new PasswordRule(level).allows(password)).toBe(passes);
});
