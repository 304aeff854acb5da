import { session } from "../api/Session";
import { files } from "../platform/files";
import { outboxOf } from "./destroyDmArchive";

/** Goes on sending the pictures that the last visit left unsent, whichever page the person opens. */
export async function sendUnsentPictures(): Promise<void> {
  const { ownerId } = session;
  if (!ownerId || (await files.documents.list(outboxOf(ownerId))).length === 0) return;
  const { DmRepositories } = await import("./DmRepositories");
  await DmRepositories.current?.loadConversations();
}
