/*
 * Takes in what a person does with a post: like, favourite, view, watch, share or report it. Each
 * call first looks the post up on behalf of that person, so a failed lookup ends it before
 * anything is recorded. Most marks go to `likesAndViews`, and some acts also feed notices, daily
 * tasks or the event log. Sharing is the one call here that works without a login.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { ok } from "../envelope";
import { Fields } from "../Fields";
import { placeIn } from "../posts/placeIn";

/**
 * Translates an `action_type` into the kind of act that the daily tasks count.
 */
const TASKS = { LIKE: "like", FAVORITE: "favourite" } as const;

/** What the values of `view_status_task` stand for. */
const WATCHED = { 4: "watch", 5: "finish" } as const;

interface Report {
  /**
   * Made of the reporter's and the post's id, so a second report of the same post by the same
   * person gets the same id.
   */
  readonly id: string;
  readonly reporterId: string;
  readonly postId: string;
  readonly reason: string;
  readonly description: string;
  readonly at: number;
}

export function interactionRoutes(app: FastifyInstance, backend: Backend): void {
  const { clock, community, dailyTasks, likesAndViews, events, news, store } = backend;
  const reports = store.collection<Report>("reports");

  app.post("/api/v1/posts/interactions", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const kind = body.oneOf("action_type", ["LIKE", "FAVORITE"]);
    const post = community.findPost(body.text("post_id", 64), caller);
    const place = placeIn(body);
    // The mark, its notice, the task and the event describe one act, so they are written in one
    // transaction.
    const is_active = store.transaction(() => {
      const isActive = likesAndViews.toggle(caller.id, kind, post.id);
      // Called in both directions, as a like taken back also has to take its notice back. The
      // daily task below is recorded only when the mark is set.
      news.postMark(isActive, kind, post, caller.id);
      if (isActive) dailyTasks.record(caller.id, { kind: TASKS[kind], postId: post.id, place });
      events.keep(body, caller.id);
      return isActive;
    });
    return ok({ is_active });
  });

  app.post("/api/v1/newPost/add/user/view", (request) => {
    const caller = backend.caller(request);
    const post = community.findPost(new Fields(request.body).text("post_id", 64), caller);
    likesAndViews.add(caller.id, "VIEW", post.id);
    return ok();
  });

  app.post("/api/v1/newPost/record/view/status", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const { id: postId } = community.findPost(body.text("post_id", 64), caller);
    // Only checks the value: anything but 2 or 3 is refused, and the result isn't used.
    body.oneOf("view_status", [2, 3]);
    const task = body.optionalInteger("view_status_task", { min: 4, max: 5 });
    // Without a `view_status_task` this is undefined and no task is recorded; 5 gives "finish".
    const kind = WATCHED[task as keyof typeof WATCHED];
    if (kind) dailyTasks.record(caller.id, { kind, postId, place: "home" });
    return ok();
  });

  app.post("/api/v1/user/share/post", (request) => {
    const visitor = backend.visitor(request);
    const body = new Fields(request.body);
    const post = community.findPost(body.text("post_id", 64), visitor);
    events.keep(body, visitor?.id);
    // A share mark needs a person, so a visitor without a login leaves only the event.
    if (visitor) likesAndViews.add(visitor.id, "SHARE", post.id);
    return ok({ post_id: post.id, title: post.title });
  });

  app.post("/api/v1/newPost/report", (request) => {
    const caller = backend.caller(request);
    const body = new Fields(request.body);
    const post = community.findPost(body.text("post_id", 64), caller);
    // The fields are read while this record is being built, so a missing reason throws before
    // either the report or the mark below is stored.
    reports.put({
      id: `${caller.id}:${post.id}`,
      reporterId: caller.id,
      postId: post.id,
      reason: body.text("reason", 50),
      description: body.optionalText("description", 5000) ?? "",
      at: clock(),
    });
    likesAndViews.add(caller.id, "REPORT", post.id);
    return ok();
  });
}
