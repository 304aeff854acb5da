/*
 * Serves a person's notices: an overview with unread counts, paged lists by kind, and the
 * activities shown to everyone. Overview and lists get the caller's notices from `notices`, and
 * `noticeRecord` shapes them. Opening a list changes what the overview counts next time.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { NOTICE_KINDS, type NoticeKind } from "../messages/Notice";
import { noticeRecord } from "../messages/noticeRecord";
import { pageOf } from "../pageOf";
import { flawed } from "../Refusal";

export function messageRoutes(app: FastifyInstance, backend: Backend): void {
  const { notices, store } = backend;

  app.post("/api/v1/user/message/home", (request) => {
    const caller = backend.caller(request);
    const all = notices.for(caller.id, NOTICE_KINDS);
    const unread = all.filter((notice) => !notices.isRead(caller.id, notice));
    // Takes the first match of each kind, so it relies on `notices.for` giving the newest first.
    // Kinds without a notice become an empty list, which `flatMap` drops.
    const newest = NOTICE_KINDS.flatMap((kind) => all.find((notice) => notice.kind === kind) ?? []);
    return ok({
      ...Object.fromEntries(
        NOTICE_KINDS.map((kind) => [kind, unread.filter((notice) => notice.kind === kind).length]),
      ),
      items: newest.map((notice) => noticeRecord(backend, notice, caller)),
    });
  });

  for (const path of ["/api/v1/user/message/list", "/api/v1/user/message/global/list"])
    app.post(path, (request) => {
      const caller = backend.caller(request);
      const body = new Fields(request.body);
      const all = notices.for(caller.id, kindsIn(body));
      const page = pageOf(all, body, 10);
      // Opening a list marks all its notices as read, also those on later pages.
      if (page.page === 1) store.ifRoom(() => notices.markRead(caller.id, all));
      return ok({
        ...page,
        items: page.items.map((notice) => noticeRecord(backend, notice, caller)),
      });
    });

  app.post("/api/v1/user/message/activity/list", () => {
    const activities = notices
      .forEveryone()
      .filter(({ kind, imageUrl }) => kind === "activity" && imageUrl);
    // `toReversed` makes a copy, so the order of the stored notices stays as it is.
    const items = activities.toReversed().map((activity) => ({
      id: activity.id,
      message_content: {
        title: activity.title,
        details: activity.content,
        url: activity.linkUrl,
        background_image_url: activity.imageUrl,
      },
    }));
    return ok(items);
  });
}

/**
 * The codes are positions in `NOTICE_KINDS`, so reordering that list would change what clients ask
 * for. A code such as -1, 1.5 or "0" finds no kind and is refused.
 */
function kindsIn(body: Fields): NoticeKind[] {
  return body.list("message_type_list", NOTICE_KINDS.length).map((code) => {
    const kind = typeof code === "number" ? NOTICE_KINDS[code] : undefined;
    if (!kind) throw flawed("unknown kind: message_type_list");
    return kind;
  });
}
