import { randomBytes, scryptSync, timingSafeEqual } from "node:crypto";
import { Refusal } from "../Refusal";

const SALT_BYTES = 16;
const KEY_BYTES = 32;

/** Hashes in place rather than aside (some 50 ms), so that nothing comes between a check and its write. */
export function hashPassword(password: string): string {
  const salt = randomBytes(SALT_BYTES);
  return `${salt.toString("hex")}:${scryptSync(password, salt, KEY_BYTES).toString("hex")}`;
}

/** No password matches it, and trying takes as long as with a real one. */
const NO_PASSWORD = `${"0".repeat(2 * SALT_BYTES)}:${"0".repeat(2 * KEY_BYTES)}`;

export function passwordMatches(password: string, hash = NO_PASSWORD): boolean {
  const [salt = "", key = ""] = hash.split(":");
  const tried = scryptSync(password, Buffer.from(salt, "hex"), KEY_BYTES);
  return timingSafeEqual(tried, Buffer.from(key, "hex"));
}

export function checkPasswordRule(password: string): void {
  if (/^(?=.*[a-zA-Z])(?=.*[0-9]).{8,32}$/s.test(password)) return;
  throw new Refusal(400, "密码需为8至32位，包含字母和数字");
}
