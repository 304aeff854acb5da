import { when } from "mobx";
import { session } from "./Session";

/**
 * Waits until the person whose pages are open is signed in. After a reload without a login, nobody knows who that
 * is, so that anybody will do.
 */
export async function ownerReturns(signal: AbortSignal): Promise<void> {
  const { ownerId } = session;
  const isOwner = () => ownerId === undefined || session.ownerId === ownerId;
  await when(() => session.isAuthenticated && isOwner(), { signal });
}
