import { loginWithPassword } from "../../api/login";
import { isCodeVoid } from "./loginRules";

/** A registration may have created the account although it seems to have failed. */
export async function recoverRegistration(
  failure: unknown,
  phone: string,
  password: string,
): Promise<string> {
  if (!mayHaveCounted(failure)) throw failure;
  return loginWithPassword(phone, password).catch(() => Promise.reject(failure));
}

function mayHaveCounted(failure: unknown): boolean {
  const { status } = failure as { status?: number };
  return !status || status >= 500 || isCodeVoid(failure);
}
