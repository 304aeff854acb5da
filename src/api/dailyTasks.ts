/*
 * Lists the person's daily tasks and accepts one of them for the person. Both calls turn the
 * server's records into items with the same reader, so a listed task and a newly accepted one have
 * the same shape.
 */
import type { RecordReader } from "../kernel/RecordReader";
import { requestList, requestRecord } from "./request";

export interface DailyTaskItem {
  readonly taskType: number;
  readonly description: { readonly title: string; readonly description: string };
  readonly targetCount: number;
  readonly progressCount: number;
  readonly rewardPoints: number;
  /** 0 before the person accepts the task, 1 under way, 2 done. */
  readonly status: number;
}

export async function getDailyTasks(): Promise<readonly DailyTaskItem[]> {
  return (await requestList("GET", "/api/v1/daily/tasks/list")).list("item", readDailyTask);
}

/** Only what the person does from now on counts towards the task. */
export async function acceptDailyTask(taskType: number): Promise<DailyTaskItem> {
  const body = { task_type: taskType };
  // The reply is the accepted task itself as one record, so a caller gets its new status and
  // progress without fetching the list again.
  return readDailyTask(await requestRecord("POST", "/api/v1/daily/tasks/accept", { body }));
}

function readDailyTask(record: RecordReader): DailyTaskItem {
  const description = record.inner("description");
  return {
    taskType: record.integer("task_type"),
    description: {
      title: description.text("title"),
      description: description.text("description"),
    },
    targetCount: record.integer("target_count"),
    progressCount: record.integer("progress_count"),
    rewardPoints: record.integer("reward_points"),
    status: record.integer("status"),
  };
}
