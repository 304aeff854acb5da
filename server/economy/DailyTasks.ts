/*
 * Lets accounts accept daily tasks and pays for them as matching deeds come in. `list` joins the
 * fixed task table with an account's progress, and both `accept` and `record` work from that
 * joined view. Progress is one record per account and task, valid only on the China day it
 * carries. So a new day needs no reset: the old record reads as not accepted, and the next
 * acceptance overwrites it.
 */
import { chinaDay } from "./chinaTime";
import { Refusal } from "../Refusal";
import type { Collection, Store } from "../store";
import type { Wallet } from "./Wallet";

type DeedKind = "watch" | "finish" | "comment" | "like" | "favourite";

export interface Deed {
  readonly kind: DeedKind;
  readonly postId: string;
  readonly place: "home" | "circle";
  readonly text?: string;
}

interface Task {
  readonly type: number;
  readonly title: string;
  readonly details: string;
  /**
   * Any one of these kinds is enough. Finishing a video counts for task 1 as well as task 7.
   */
  readonly kinds: readonly DeedKind[];
  /**
   * Without a place, deeds in both places count.
   */
  readonly place?: Deed["place"];
  /**
   * How many different posts are needed. Repeating a deed on the same post adds nothing.
   */
  readonly target: number;
  /** Paid in knowledge value. */
  readonly reward: number;
}

interface AcceptedTask {
  readonly id: string;
  readonly day: string;
  /** The posts that have counted for the task. */
  readonly postIds: readonly string[];
}

const SHORTEST_COMMENT = 15;

const TASKS: readonly Task[] = [
  {
    type: 1,
    title: "观看视频3个",
    details: "单个视频5s以上",
    kinds: ["watch", "finish"],
    target: 3,
    reward: 60,
  },
  {
    type: 2,
    title: "观看视频发布有效评论",
    details: "评论≥15字",
    kinds: ["comment"],
    place: "home",
    target: 1,
    reward: 30,
  },
  {
    type: 3,
    title: "在圈子里发布有效评论",
    details: "评论≥15字",
    kinds: ["comment"],
    place: "circle",
    target: 1,
    reward: 15,
  },
  {
    type: 4,
    title: "点赞3个首页视频内容",
    details: "点赞首页视频内容",
    kinds: ["like"],
    place: "home",
    target: 3,
    reward: 15,
  },
  {
    type: 5,
    title: "点赞3条圈子内容",
    details: "包含长文、帖子、视频",
    kinds: ["like"],
    place: "circle",
    target: 3,
    reward: 15,
  },
  {
    type: 6,
    title: "收藏1个内容",
    details: "无论视频、帖子",
    kinds: ["favourite"],
    target: 1,
    reward: 15,
  },
  {
    type: 7,
    title: "完播1个视频",
    details: "完播1个视频",
    kinds: ["finish"],
    target: 1,
    reward: 50,
  },
];

export class DailyTasks {
  private readonly accepted: Collection<AcceptedTask>;

  constructor(
    private readonly store: Store,
    private readonly clock: () => number,
    private readonly wallet: Wallet,
  ) {
    this.accepted = store.collection("daily_tasks");
  }

  list(accountId: string) {
    return TASKS.map((task) => ({ ...task, ...this.progressOf(accountId, task) }));
  }

  accept(accountId: string, type: number) {
    const task = this.list(accountId).find((each) => each.type === type);
    if (!task) throw new Refusal(404, "任务不存在");
    if (task.isAccepted) throw new Refusal(400, "该任务已接取");
    // The empty list starts the count now; deeds from before the acceptance aren't looked up.
    this.put(accountId, task, []);
    return { ...task, isAccepted: true };
  }

  /**
   * One deed can advance several tasks. Progress and reward are written in the same transaction,
   * so that they belong together.
   */
  record(accountId: string, deed: Deed): void {
    this.store.transaction(() => {
      for (const task of this.list(accountId)) {
        const { postIds, target } = task;
        const isOpen = task.isAccepted && postIds.length < target;
        if (!isOpen || postIds.includes(deed.postId) || !isAskedFor(task, deed)) continue;
        this.put(accountId, task, [...postIds, deed.postId]);
        // `postIds` is still the list from before this deed. With target 3, the third post finds
        // length 2 and pays; later posts fail `isOpen`, so the reward comes once a day.
        if (postIds.length + 1 === target)
          this.wallet.earn(accountId, "knowledge", task.reward, `每日任务：${task.title}`);
      }
    });
  }

  private progressOf(accountId: string, { type }: Task) {
    const accepted = this.accepted.get(`${accountId}:${type}`);
    const isAccepted = accepted?.day === chinaDay(this.clock());
    return { isAccepted, postIds: isAccepted ? accepted.postIds : [] };
  }

  private put(accountId: string, { type }: Task, postIds: readonly string[]): void {
    this.accepted.put({ id: `${accountId}:${type}`, day: chinaDay(this.clock()), postIds });
  }
}

function isAskedFor(task: Task, { kind, place, text = "" }: Deed): boolean {
  if (!task.kinds.includes(kind) || (task.place && task.place !== place)) return false;
  // Spreading counts code points instead of UTF-16 units, so a simple emoji is one character and
  // not two. Outer spaces don't help to reach 15.
  return kind !== "comment" || [...text.trim()].length >= SHORTEST_COMMENT;
}
