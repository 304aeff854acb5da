/*
 * Shows and records the daily check-in, and lists and accepts daily tasks. The rules are kept by
 * `checkIns` and `dailyTasks`; the handlers pass them the caller's id and turn their answers into
 * the records that the app reads.
 */
import type { FastifyInstance } from "fastify";
import type { Backend } from "../Backend";
import { CHECK_IN_REWARDS } from "../economy/CheckIns";
import type { DailyTasks } from "../economy/DailyTasks";
import { ok } from "../envelope";
import { Fields } from "../Fields";

type Task = ReturnType<DailyTasks["list"]>[number];

export function checkInRoutes(app: FastifyInstance, backend: Backend): void {
  const { checkIns, dailyTasks, wallet } = backend;

  app.post("/api/v1/user/checkin/info", (request) => {
    const { id } = backend.caller(request);
    // The rewards are listed by position, from 0, but the app counts days from 1.
    return ok({
      user_id: id,
      consecutive_days: checkIns.daysInCycle(id),
      is_checked_in: checkIns.isDoneToday(id),
      reward_rule: CHECK_IN_REWARDS.map((reward_points, index) => ({
        check_in_day: index + 1,
        reward_points,
      })),
      knowledge_balance: wallet.balance(id, "knowledge"),
    });
  });

  app.post("/api/v1/user/checkin", (request) => {
    const { id } = backend.caller(request);
    // The order of these properties matters: `checkIn` runs first, so the days and the balance
    // after it already include today's check-in.
    return ok({
      reward_points: checkIns.checkIn(id),
      consecutive_days: checkIns.daysInCycle(id),
      balance_after: wallet.balance(id, "knowledge"),
      is_checked_in: true,
    });
  });

  app.get("/api/v1/daily/tasks/list", (request) =>
    ok({ item: dailyTasks.list(backend.caller(request).id).map(recordOf) }),
  );

  app.post("/api/v1/daily/tasks/accept", (request) => {
    const { id } = backend.caller(request);
    const type = new Fields(request.body).integer("task_type", { min: 0, max: 1000 });
    return ok(recordOf(dailyTasks.accept(id, type)));
  });
}

/**
 * Progress is the number of posts recorded for the task, and the status is a sum of two flags. An
 * accepted task with a target of 3 has status 1 after two posts and status 2 after the third.
 */
function recordOf({ type, title, details, target, reward, isAccepted, postIds }: Task) {
  const isDone = postIds.length >= target;
  return {
    task_type: type,
    description: { title, description: details },
    target_count: target,
    progress_count: postIds.length,
    reward_points: reward,
    status: Number(isAccepted) + Number(isDone),
  };
}
