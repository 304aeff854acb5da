import { loginWithPassword } from "../../api/login";
import { isCodeVoid } from "./loginRules";

/**
 * Gives the token of an account that was made although its maker has heard of a failure: it has their
 * password. Where there is none, the failure stands.
 */
export async function openMadeAccount(
  failure: unknown,
  phone: string,
  password: string,
): Promise<string> {
  if (!mayHaveCounted(failure)) throw failure;
  return loginWithPassword(phone, password).catch(() => Promise.reject(failure));
}

/**
 * The answer may have been lost, and the browser may have sent the code once more by itself, only to hear
 * that it is used up.
 */
function mayHaveCounted(failure: unknown): boolean {
  const { status } = failure as { status?: number };
  return !status || status >= 500 || isCodeVoid(failure);
}
