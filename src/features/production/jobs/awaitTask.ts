import { now } from "../../../kernel/clock";
import { ApiError, NetworkError } from "../../../api/ApiError";
import { getTaskStatus } from "../../../api/shots";
import { pause } from "../../../kernel/pause";
import { networkReturns } from "../../../platform/networkReturns";

const PACE = {
  picture: { pauseMs: 2000, limitMs: 300_000, name: "图片" },
  clip: { pauseMs: 3000, limitMs: 600_000, name: "视频" },
};
/** No task ends sooner. It counts against the limit. */
const FIRST_PAUSE_MS = 30_000;

interface Task {
  readonly id: string;
  readonly kind: keyof typeof PACE;
  /** In milliseconds since 1970. */
  readonly begunAt: number;
  /** False for a task that has been waited for before: it is asked about at once. */
  readonly isNew: boolean;
}

/** Asks after the task of a shot until it has ended, and gives the address of what it made. */
export async function awaitTask(
  { id, kind, begunAt, isNew }: Task,
  signal: AbortSignal,
): Promise<string> {
  const { pauseMs, limitMs, name } = PACE[kind];
  let deadline = now() + limitMs;
  if (isNew) await pause(FIRST_PAUSE_MS, signal);
  while (true) {
    const task = await getTaskStatus(id, signal).catch(async (error: unknown) => {
      if (!(error instanceof NetworkError)) return;
      // Time without a network is no time that the task has taken.
      const lostAt = now();
      await networkReturns(signal);
      deadline += now() - lostAt;
    });
    if (task?.status === "failed")
      throw new ApiError(`${name}生成失败：${task.errorMessage ?? "未知错误"}`);
    if (task?.status === "completed") {
      if (!task.resultUrl) throw new ApiError(`未获得有效的${name}URL`);
      return task.resultUrl;
    }
    // If the server says that the task still runs, its time counts from its beginning. If the server doesn't
    // answer, only this visit counts: the task is paid, and may be done.
    if (now() >= (task ? begunAt + limitMs : deadline)) throw new ApiError("等待超时，请稍后重试");
    await pause(pauseMs, signal);
  }
}
