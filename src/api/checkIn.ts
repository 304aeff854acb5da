import { RecordReader } from "../kernel/RecordReader";
import { NetworkError } from "./ApiError";
import { request, requestList } from "./request";

interface CheckInRewardRule {
  /** From 1 to 7. */
  readonly checkInDay: number;
  /** In knowledge value. */
  readonly rewardPoints: number;
}

export interface CheckInInfo {
  /** Days in a row. Some servers count anew after seven days. */
  readonly consecutiveDays: number;
  readonly isCheckedIn: boolean;
  readonly rewardRules: readonly CheckInRewardRule[];
  readonly knowledgeBalance?: number;
}

interface CheckInResult {
  readonly rewardPoints: number;
  readonly consecutiveDays: number;
  /** The knowledge value after the check-in, if the server tells it. */
  readonly balanceAfter: number | undefined;
}

export async function getCheckInInfo(): Promise<CheckInInfo> {
  const record = await requestList("POST", "/api/v1/user/checkin/info", { body: {} });
  return {
    consecutiveDays: record.integer("consecutive_days"),
    isCheckedIn: record.value("is_checked_in") === true,
    rewardRules: record.list(["reward_rule", "reward_rule_list"], readRewardRule),
    knowledgeBalance: record.optionalInteger("knowledge_balance"),
  };
}

export async function doCheckIn(once: string): Promise<CheckInResult> {
  const reply = await request("POST", "/api/v1/user/checkin", { body: {}, once });
  const record = new RecordReader(reply);
  const consecutiveDays = record.optionalInteger("consecutive_days");
  // The person may be checked in all the same, as after a lost answer.
  if (consecutiveDays === undefined) throw new NetworkError("响应格式错误");
  return {
    rewardPoints: record.integer("reward_points"),
    consecutiveDays,
    balanceAfter: record.optionalInteger("balance_after"),
  };
}

function readRewardRule(record: RecordReader): CheckInRewardRule {
  return {
    checkInDay: record.integer("check_in_day"),
    rewardPoints: record.integer("reward_points"),
  };
}
