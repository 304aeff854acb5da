import { loginWithPassword } from "../../api/login";
import { isCodeVoid } from "./loginRules";

/**
 * A registration may have created the account although it seems to have failed. If a login works,
 * returns its token. Otherwise throws the failure.
 */
export async function recoverRegistration(
  failure: unknown,
  phone: string,
  password: string,
): Promise<string> {
  if (!mayHaveCounted(failure)) throw failure;
  return loginWithPassword(phone, password).catch(() => Promise.reject(failure));
}

/** Whether the registration may have worked, as when its answer was lost. */
function mayHaveCounted(failure: unknown): boolean {
  const { status } = failure as { status?: number };
  return !status || status >= 500 || isCodeVoid(failure);
}
