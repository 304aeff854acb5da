import { session } from "../api/Session";
import { files } from "../platform/files";
import { outboxOf } from "./destroyDmArchive";

/** Pictures that the last visit left on their way go on, whichever page the person opens. */
export async function sendLeftPictures(): Promise<void> {
  const { ownerId } = session;
  if (!ownerId || (await files.documents.list(outboxOf(ownerId))).length === 0) return;
  const { DmRepositories } = await import("./DmRepositories");
  await DmRepositories.current?.loadConversations();
}
