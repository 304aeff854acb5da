import { ApiError } from "./ApiError";

/** Whether a purchase was refused only because the thing is the person's already. */
export function isAlreadyOwned(failure: unknown): boolean {
  return failure instanceof ApiError && /已经?拥有|already own/.test(failure.message);
}
