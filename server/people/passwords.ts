import { randomBytes, scrypt, timingSafeEqual } from "node:crypto";
import { promisify } from "node:util";
import PQueue from "p-queue";
import { Refusal } from "../Refusal";

const SALT_BYTES = 16;
const KEY_BYTES = 32;

/** Runs on another thread, so that the server goes on answering. */
const derive = promisify<string, Buffer, number, Buffer>(scrypt);
/** Leaves two of Node's four threads free, as these also read files. */
const hashing = new PQueue({ concurrency: 2 });

const keyOf = (password: string, salt: Buffer) =>
  hashing.add(() => derive(password, salt, KEY_BYTES)) as Promise<Buffer>;

export async function hashPassword(password: string): Promise<string> {
  const salt = randomBytes(SALT_BYTES);
  return `${salt.toString("hex")}:${(await keyOf(password, salt)).toString("hex")}`;
}

/**
 * A hash that no password matches. It is checked if there is no account or no password, since a quicker
 * answer would show that.
 */
const NO_PASSWORD = `${"0".repeat(2 * SALT_BYTES)}:${"0".repeat(2 * KEY_BYTES)}`;

export async function passwordMatches(password: string, hash = NO_PASSWORD): Promise<boolean> {
  const [salt = "", key = ""] = hash.split(":");
  const tried = await keyOf(password, Buffer.from(salt, "hex"));
  return timingSafeEqual(tried, Buffer.from(key, "hex"));
}

export function checkPasswordRule(password: string): void {
  if (/^(?=.*[a-zA-Z])(?=.*[0-9]).{8,32}$/s.test(password)) return;
  throw new Refusal(400, "密码需为8至32位，包含字母和数字");
}
