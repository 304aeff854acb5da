import type { PaidDecision } from "../kernel/Decision";
import { type Page, pageOfTotal } from "../kernel/PagedList";
import { RecordReader } from "../kernel/RecordReader";
import { withContentIds } from "../kernel/uniqueIds";
import { request, requestList } from "./request";

export type RecordType = (typeof RecordType)[keyof typeof RecordType];
export const RecordType = { recharge: "RECHARGE", earn: "EARN", consume: "CONSUME" } as const;

export interface PointRecord {
  readonly id: string;
  /** The balance after the change, in hundredths of a point or in whole knowledge value. */
  readonly lastQuota: number;
  readonly createdAt?: Date;
  readonly recordType: string;
  readonly description: string;
  /** In whole points or whole knowledge value. */
  readonly changeAmount: number;
}

export interface ExchangeRule {
  readonly id: number;
  /** The price, in knowledge value. */
  readonly knowledge: number;
  /** What the person gets, in whole points. */
  readonly availableQuota: number;
  /** How often this exchange is still possible today. */
  readonly remainingTimes: number;
  readonly totalTimes: number;
}

export interface ExchangeResult {
  /** The knowledge value after the exchange, if the server tells it. */
  readonly balanceAfter?: number;
}

/** The points that the first three rules give. */
const USUAL_QUOTAS: Readonly<Record<number, number>> = { 1: 10, 2: 50, 3: 100 };

export const getPointsRecord = recordsAt("/api/v1/user/points/record");
export const getKnowledgeRecord = recordsAt("/api/v1/user/knowledge/record");

export async function getExchangeRules(): Promise<readonly ExchangeRule[]> {
  const rules = await requestList("GET", "/api/v1/user/points/exchange/rules");
  return rules.list("items", readExchangeRule);
}

export async function exchange(ruleId: number, once: PaidDecision): Promise<ExchangeResult> {
  const options = { body: { rule_id: ruleId }, once };
  // Some servers answer just "true".
  const record = new RecordReader(await request("POST", "/api/v1/user/points/exchange", options));
  return {
    balanceAfter: record.optionalInteger("balance_after", "knowledge_balance_after", "balance"),
  };
}

/** The newest records come first. */
function recordsAt(path: string) {
  return async (page: number, size: number, type?: RecordType): Promise<Page<PointRecord>> => {
    const body = { page, size, record_type: type };
    const record = await requestList("POST", path, { body });
    const items = withContentIds(record.list("item", readPointRecord));
    return pageOfTotal(items, { page, size, total: record.optionalInteger("total") });
  };
}

function readPointRecord(record: RecordReader): PointRecord {
  return {
    id: record.text("id"),
    lastQuota: record.integer("last_quota"),
    createdAt: record.date("created_at"),
    recordType: record.text("record_type"),
    description: record.text("operation_type_description"),
    changeAmount: record.integer("change_amount"),
  };
}

function readExchangeRule(record: RecordReader): ExchangeRule {
  const id = record.integer("id");
  const quota = record.integer("available_quota");
  const remainingTimes = record.integer("remaining_times");
  return {
    id,
    knowledge: record.integer("knowledge"),
    availableQuota: quota < 1 ? (USUAL_QUOTAS[id] ?? 0) : quota,
    remainingTimes,
    totalTimes: Math.max(record.integer("total_times"), remainingTimes),
  };
}
