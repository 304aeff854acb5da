import type { FastifyInstance } from "fastify";
import type { Account } from "../Accounts";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { type Notice, NOTICE_KINDS, type NoticeKind } from "../Notice";
import { Notices } from "../Notices";
import { pageOf } from "../pageOf";
import { personRecord } from "../personRecord";
import { Refusal } from "../Refusal";
import { Relations } from "../Relations";

const SWITCHES = ["like_favorite", "followed", "comment", "review", "ai_generated", "upgrade"];

interface Switches {
  readonly id: string;
  readonly config: Readonly<Record<string, boolean>>;
}

/** What people are told: by kind, newest first, and what of it may also reach their phone. */
export function messageRoutes(app: FastifyInstance, backend: Backend): void {
  const { accounts, clock, store } = backend;
  const notices = new Notices(store, clock);
  const relations = new Relations(store, clock);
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
      items: newest.map((notice) => recordOf(notice, caller)),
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
      return ok({ ...page, items: page.items.map((notice) => recordOf(notice, caller)) });
    });

  app.post("/api/v1/user/message/activity/list", () => {
    const activities = notices.forEveryone().filter(({ kind }) => kind === "activity");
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

  function recordOf(notice: Notice, reader: Account) {
    const { fromAccountId, post, toComment } = notice;
    const from = fromAccountId && accounts.get(fromAccountId);
    return {
      message_id: notice.id,
      message_type: NOTICE_KINDS.indexOf(notice.kind),
      title: notice.title,
      content: notice.content,
      cover_url: notice.imageUrl,
      link_url: notice.linkUrl,
      created_at: new Date(notice.createdAt).toISOString(),
      user_info: from ? personRecord(from) : undefined,
      is_followed: from ? relations.isFollowing(reader.id, from.id) : undefined,
      post_info: post && { post_id: post.id, title: post.title, post_cover_url: post.coverUrl },
      comment_id: notice.commentId,
      to_comment_info: toComment && { comment_id: toComment.id, content: toComment.content },
    };
  }
}

function kindsIn(body: Fields): NoticeKind[] {
  return body.list("message_type_list", NOTICE_KINDS.length).map((code) => {
    const kind = typeof code === "number" ? NOTICE_KINDS[code] : undefined;
    if (!kind) throw new Refusal(400, "未知的消息类型");
    return kind;
  });
}
