/*
 * Loads the signed-in person's conversations if anything is left in their outbox, and imports the
 * chat code only then.
 */
import { session } from "../api/Session";
import { files } from "../platform/files";
import { outboxOf } from "./destroyDmArchive";

export async function sendUnsentPictures(): Promise<void> {
  const { ownerId } = session;
  if (!ownerId || (await files.list(outboxOf(ownerId))).length === 0) return;
  const { DmRepositories } = await import("./DmRepositories");
  await DmRepositories.current?.loadConversations();
}
