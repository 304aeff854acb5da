import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { NOTICE_KINDS, type NoticeKind } from "../messages/Notice";
import { noticeRecord } from "../messages/noticeRecord";
import { pageOf } from "../pageOf";
import { flawed } from "../Refusal";

const SWITCHES = ["like_favorite", "followed", "comment", "review", "ai_generated", "upgrade"];

interface Switches {
  readonly id: string;
  readonly config: Readonly<Record<string, boolean>>;
}

/** What people are told: by kind, newest first, and what of it may also reach their phone. */
export function messageRoutes(app: FastifyInstance, backend: Backend): void {
  const { notices, store } = backend;
  const switches = store.collection<Switches>("message_switches");

  app.post("/api/v1/user/message/home", (request) => {
    const caller = backend.caller(request);
    const all = notices.for(caller.id, NOTICE_KINDS);
    const unread = all.filter((notice) => !notices.isRead(caller.id, notice));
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
      // Whoever opens a list has seen that there is news, also of what stands further down.
      if (page.page === 1) notices.markRead(caller.id, all);
      return ok({
        ...page,
        items: page.items.map((notice) => noticeRecord(backend, notice, caller)),
      });
    });

  /** The campaigns, which have a picture for the home feed. */
  app.post("/api/v1/user/message/activity/list", () => {
    const activities = notices
      .forEveryone()
      .filter(({ kind, imageUrl }) => kind === "activity" && imageUrl);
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

  app.get("/api/v1/user/message/config", (request) => {
    const config_json = switches.get(backend.caller(request).id)?.config ?? {};
    return ok({ user_ge_tui_config: { config_json } });
  });

  app.post("/api/v1/user/message/config/update", (request) => {
    const { id } = backend.caller(request);
    const given = new Fields(request.body).inner("config_json");
    const config = Object.fromEntries(SWITCHES.map((name) => [name, given.flag(name, true)]));
    switches.put({ id, config });
    return ok();
  });
}

function kindsIn(body: Fields): NoticeKind[] {
  return body.list("message_type_list", NOTICE_KINDS.length).map((code) => {
    const kind = typeof code === "number" ? NOTICE_KINDS[code] : undefined;
    if (!kind) throw flawed("unknown kind: message_type_list");
    return kind;
  });
}
