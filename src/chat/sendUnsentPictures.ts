import { session } from "../api/Session";
import { files } from "../platform/files";
import { outboxOf } from "./destroyDmArchive";

/** Sends the pictures that were under way when the app ended. */
export async function sendUnsentPictures(): Promise<void> {
  const { ownerId } = session;
  if (!ownerId || (await files.documents.list(outboxOf(ownerId))).length === 0) return;
  const { DmRepositories } = await import("./DmRepositories");
  await DmRepositories.current?.loadConversations();
}
