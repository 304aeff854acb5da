import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { NOTICE_KINDS, type Notice } from "../Notice";

export function messageRoutes(app: FastifyInstance, backend: Backend): void {
  const notices = backend.store.collection<Notice>("notices");

  app.post("/api/v1/user/message/home", (request) => {
    const unread = notices
      .where("accountId", backend.caller(request).id)
      .filter((notice) => !notice.isRead);
    const counts = NOTICE_KINDS.map((kind) => [
      kind,
      unread.filter((notice) => notice.kind === kind).length,
    ]);
    return ok(Object.fromEntries(counts));
  });
}
