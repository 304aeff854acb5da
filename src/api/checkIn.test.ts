/*
 * Checks the daily check-in with its reward, and the accepting of a daily task. Both tests share
 * one sign-in and compare the state before and after an action.
 */
import { beforeAll, expect, it } from "vitest";
import { doCheckIn, getCheckInInfo } from "./checkIn";
import { acceptDailyTask, getDailyTasks } from "./dailyTasks";
import { useTestServer } from "./testServer";

const server = useTestServer({ samples: "people" });
beforeAll(() => server.signIn());

it("checks in once a day and pays the day's reward", async () => {
  const before = await getCheckInInfo();
  expect(before.isCheckedIn).toBe(false);
  // The count before checking in leaves out today, so after 2 days in a row the reward is that of
  // day 3.
  const day = before.consecutiveDays + 1;
  const reward = before.rewardRules.find(({ checkInDay }) => checkInDay === day)!.rewardPoints;

  const result = await doCheckIn("first");
  expect(result).toEqual({
    rewardPoints: reward,
    consecutiveDays: day,
    balanceAfter: before.knowledgeBalance! + reward,
  });
  // Another key makes this a new attempt and not a repeat of the first, so it is refused.
  await expect(doCheckIn("second")).rejects.toThrow(/^今日已签到$/);
  const after = { knowledgeBalance: result.balanceAfter, consecutiveDays: day, isCheckedIn: true };
  expect(await getCheckInInfo()).toMatchObject(after);
});

it("accepts a task once", async () => {
  const [first] = await getDailyTasks();
  expect(first).toMatchObject({ taskType: 1, status: 0, targetCount: 3, progressCount: 0 });
  const accepted = await acceptDailyTask(1);
  // Accepting changes only the status, from 0 to 1.
  expect(accepted).toEqual({ ...first, status: 1 });
  expect(await getDailyTasks()).toContainEqual(accepted);
  await expect(acceptDailyTask(1)).rejects.toThrow("该任务已接取");
});
