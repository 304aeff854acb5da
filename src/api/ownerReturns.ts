import { when } from "mobx";
import { session } from "./Session";

/** Waits until the person whose pages are open is signed in. After an expired login, this may take long. */
export async function ownerReturns(signal: AbortSignal): Promise<void> {
  const { ownerId } = session;
  await when(() => session.isAuthenticated && session.ownerId === ownerId, { signal });
}
