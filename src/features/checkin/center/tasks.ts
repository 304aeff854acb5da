import type { DailyTaskItem } from "../../../api/dailyTasks";
import commentCircle from "../assets/task-comment-circle.svg";
import commentVideo from "../assets/task-comment-video.svg";
import favourite from "../assets/task-favourite.svg";
import finish from "../assets/task-finish.svg";
import likeCircle from "../assets/task-like-circle.svg";
import likeVideo from "../assets/task-like-video.svg";
import watch from "../assets/task-watch.svg";

const HOME_TAB = 0;
const CIRCLE_TAB = 1;

/** The types of the tasks that are done in the circle: a comment (3) and likes (5). */
const IN_CIRCLE = [3, 5];

/** The pictures of the tasks, by type. The first one is for type 1. */
const ICONS = [watch, commentVideo, commentCircle, likeVideo, likeCircle, favourite, finish];

const usual = (
  taskType: number,
  title: string,
  description: string,
  rewardPoints: number,
  targetCount = 1,
): DailyTaskItem => ({
  taskType,
  description: { title, description },
  targetCount,
  progressCount: 0,
  rewardPoints,
  status: 0,
});

/** Shown while there are no tasks from the server. */
export const USUAL_TASKS: readonly DailyTaskItem[] = [
  usual(1, "观看视频3个", "单个视频5s以上", 60, 3),
  usual(2, "观看视频发布有效评论", "评论≥15字", 30),
  usual(3, "在圈子里发布有效评论", "评论≥15字", 15),
  usual(4, "点赞3个首页视频内容", "点赞首页视频内容", 15, 3),
  usual(5, "点赞3条圈子内容", "包含长文、帖子、视频", 15, 3),
  usual(6, "收藏1个内容", "无论视频、帖子", 15),
  usual(7, "完播1个视频", "完播1个视频", 50),
];

type TaskState = "open" | "accepted" | "done";

export function stateOf({ status, targetCount, progressCount }: DailyTaskItem): TaskState {
  if (status >= 2 || (targetCount > 0 && progressCount >= targetCount)) return "done";
  return status < 1 ? "open" : "accepted";
}

export const tabOf = ({ taskType }: DailyTaskItem): number =>
  IN_CIRCLE.includes(taskType) ? CIRCLE_TAB : HOME_TAB;

export const iconOf = ({ taskType }: DailyTaskItem, index: number): string =>
  ICONS[taskType - 1] ?? ICONS[index % ICONS.length]!;
