import { isRecord, type RecordReader } from "../kernel/RecordReader";
import { pause } from "../kernel/pause";
import { ApiError } from "./ApiError";
import { findDeep } from "./findDeep";
import { segment } from "./request";
import { requestRecord } from "./requestRecord";

const TASK_STATUSES = ["submitted", "processing", "completed", "failed"] as const;
export type TaskStatus = (typeof TASK_STATUSES)[number];

/** How far a generation has come. */
export interface AiTaskResponse {
  readonly taskId: string;
  readonly status: TaskStatus;
  /** In percent. */
  readonly progress?: number;
  readonly resultUrl?: string;
  readonly images: readonly string[];
  readonly errorMessage?: string;
}

export interface PollOptions {
  /** Between one answer and the next question. */
  readonly intervalMs: number;
  /** Counts from the call on, the first wait included. */
  readonly timeoutMs: number;
  /** Generations take this long at least. */
  readonly firstWaitMs?: number;
  readonly signal?: AbortSignal;
}

const FIRST_WAIT_MS = 30_000;
/** Signed out, not allowed, or no such task: asking again won't help. */
const FINAL_STATUSES: readonly (number | undefined)[] = [401, 403, 404];

export async function getTaskStatus(taskId: string, signal?: AbortSignal): Promise<AiTaskResponse> {
  const path = `/api/v1/ai/task/${segment(taskId)}/status`;
  return readAiTaskResponse(await requestRecord("GET", path, { signal }));
}

/** Waits until a generation has ended, well or not. Trouble on the way only costs time. */
export async function pollTaskUntilComplete(
  taskId: string,
  { intervalMs, timeoutMs, firstWaitMs = FIRST_WAIT_MS, signal }: PollOptions,
): Promise<AiTaskResponse> {
  const endsAt = Date.now() + timeoutMs;
  await pause(firstWaitMs, signal);
  while (Date.now() < endsAt) {
    const task = await getTaskStatus(taskId, signal).catch((failure: unknown) => {
      if (!isPassing(failure)) throw failure;
    });
    if (task?.status === "completed" || task?.status === "failed") return task;
    await pause(intervalMs, signal);
  }
  throw new ApiError("生成时间过长，请稍后在“我的资产”中查看");
}

/** The number of the task that a reply tells of, wherever it stands. */
export function taskNumberIn(reply: unknown): string | undefined {
  return findDeep(reply, ["task_no"], readNumber) ?? findDeep(reply, ["task_id"], readNumber);
}

export function readAiTaskResponse(record: RecordReader): AiTaskResponse {
  const status = record.text("status");
  return {
    taskId: record.text("task_id"),
    status: TASK_STATUSES.find((each) => each === status) ?? "submitted",
    progress: record.optionalInteger("progress"),
    resultUrl: record.filledText("oss_video_url", "video_url", "result_url"),
    images: readImages(record),
    errorMessage: record.filledText("error_message", "error"),
  };
}

/** Addresses of pictures, given as texts or as objects with a "url". */
export function readImages(record: RecordReader): readonly string[] {
  const images = record.value("images");
  const list = Array.isArray(images) ? images : [record.value("image")];
  return list
    .map((image) => (isRecord(image) ? image.url : image))
    .filter((url) => typeof url === "string")
    .filter((url) => url !== "" && url !== "null");
}

function readNumber(value: unknown): string | undefined {
  return typeof value === "object" ? undefined : String(value);
}

function isPassing(failure: unknown): boolean {
  return failure instanceof ApiError && !FINAL_STATUSES.includes(failure.status);
}
