import { ApiError, NetworkError } from "../../../api/ApiError";
import { ownerReturns } from "../../../api/ownerReturns";
import { getTaskStatus } from "../../../api/shots";
import { now } from "../../../kernel/clock";
import { pause } from "../../../kernel/pause";
import { networkReturns } from "../../../platform/networkReturns";

const PACE = {
  picture: { pauseMs: 2000, limitMs: 300_000, name: "图片" },
  clip: { pauseMs: 3000, limitMs: 600_000, name: "视频" },
};
const FIRST_PAUSE_MS = 30_000;
/** A status request may take hours if the phone is asleep. At most this much of it counts as time waited. */
const LONGEST_QUESTION_MS = 20_000;

interface Task {
  readonly id: string;
  readonly kind: keyof typeof PACE;
  /** In milliseconds since 1970. */
  readonly begunAt: number;
  /** False if the app has waited for the task before. Its status is then requested at once. */
  readonly isNew: boolean;
}

export async function awaitTask(
  { id, kind, begunAt, isNew }: Task,
  signal: AbortSignal,
): Promise<string> {
  const { pauseMs, limitMs, name } = PACE[kind];
  let waitedMs = isNew ? FIRST_PAUSE_MS : 0;
  await pause(waitedMs, signal);
  while (true) {
    const askedAt = now();
    const task = await getTaskStatus(id, signal)
      .catch(async (error: unknown) => {
        if (error instanceof NetworkError) await networkReturns(signal);
        else if (error instanceof ApiError && error.status === 401) await ownerReturns(signal);
        else throw error;
        return getTaskStatus(id, signal);
      })
      .catch(() => undefined);
    if (task?.status === "failed")
      throw new ApiError(`${name}生成失败：${task.errorMessage ?? "未知错误"}`);
    if (task?.status === "completed") {
      if (!task.resultUrl) throw new ApiError(`未获得有效的${name}URL`);
      return task.resultUrl;
    }
    // With an unknown status, the time limit counts from the beginning of this wait, not of the task.
    if (task ? now() >= begunAt + limitMs : waitedMs >= limitMs)
      throw new ApiError("等待超时，请稍后重试");
    await pause(pauseMs, signal);
    waitedMs += Math.min(now() - askedAt, pauseMs + LONGEST_QUESTION_MS);
  }
}
