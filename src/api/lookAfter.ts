import { NOT_SENT, OfflineError, OutcomeError } from "./ApiError";

/** Looks whether a change took effect although it failed, unless it was never sent. */
export async function lookAfter<Seen>(failure: unknown, look: () => Promise<Seen>): Promise<Seen> {
  if (failure instanceof OfflineError) throw new OutcomeError(NOT_SENT);
  return look().catch(() => {
    throw new OutcomeError();
  });
}
