/*
 * Checks which deeds count for accepted tasks and when these pay. The tests share one store and
 * one clock.
 */
import { expect, it } from "vitest";
import { type Deed, DailyTasks } from "./DailyTasks";
import { openStore } from "../store";
import { Wallet } from "./Wallet";

const DAY_MS = 24 * 60 * 60_000;

let now = 0;
const store = openStore();
const wallet = new Wallet(store, () => now);
const tasks = new DailyTasks(store, () => now, wallet);

it("counts each post once from the acceptance on, and pays once", () => {
  const like = (postId: string) => tasks.record("a", { kind: "like", place: "home", postId });
  // Not accepted yet, so this like is lost, and post 1 can still count later.
  like("1");
  tasks.accept("a", 4);
  for (const postId of ["1", "1", "2"]) like(postId);
  expect(wallet.balance("a", "knowledge")).toBe(0);
  // The third different post reaches the target and pays 15; the fourth finds the task closed.
  like("3");
  like("4");
  expect(wallet.balance("a", "knowledge")).toBe(15);

  expect(() => tasks.accept("a", 4)).toThrow("该任务已接取");
  now += DAY_MS;
  expect(tasks.accept("a", 4).postIds).toEqual([]);
});

// Watching is 1 of 3 for its task and pays nothing yet. Finishing also completes the task with
// target 1, hence 50.
it.each<[Omit<Deed, "postId">, number]>([
  [{ kind: "watch", place: "home" }, 0],
  [{ kind: "finish", place: "home" }, 50],
  [{ kind: "comment", place: "home", text: "  十四个字的评论不算是有效的呢  " }, 0],
  [{ kind: "comment", place: "home", text: "十五个字的评论才算是有效的评论" }, 30],
  [{ kind: "comment", place: "circle", text: "十五个字的评论才算是有效的评论" }, 15],
  [{ kind: "favourite", place: "circle" }, 15],
])("pays for %o %i", (deed, reward) => {
  // A new account for each case keeps progress and balances apart.
  const id = crypto.randomUUID();
  for (const { type } of tasks.list(id)) tasks.accept(id, type);
  tasks.record(id, { ...deed, postId: "1" });
  expect(wallet.balance(id, "knowledge")).toBe(reward);
});
