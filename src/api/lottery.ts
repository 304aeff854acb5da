/*
 * Reads the lottery's prizes, records and winners, and makes the draws. Each exported call fetches
 * a reply and picks its fields under the several names they may have, mostly through the read
 * functions at the end. `readPrize` serves both the list and the drawn prize, and `prizeTypeOf`
 * settles the type for prizes and records alike. Only `doDraw` spends anything, which is why it
 * asks for a `PaidDecision`.
 */
import type { PaidDecision } from "../kernel/Decision";
import { type Page, pageOfTotal } from "../kernel/PagedList";
import { isRecord, RecordReader } from "../kernel/RecordReader";
import { withContentIds } from "../kernel/uniqueIds";
import { ApiError, NetworkError } from "./ApiError";
import { request, requestList, requestRecord, requestReply } from "./request";

/** "physical" is a thing that is sent by post, "virtual" is knowledge value. */
type PrizeType = "physical" | "virtual";

export interface LotteryPrize {
  readonly id: number;
  readonly name: string;
  readonly type: PrizeType;
  readonly icon?: string;
  /** The knowledge value that the prize gives, or the most that a random prize can give. */
  readonly value: number;
}

interface LotteryPrizesInfo {
  readonly prizes: readonly LotteryPrize[];
  /** In knowledge value. */
  readonly costPerDraw: number;
  /**
   * Unset if the server doesn't tell, which is not the same as 0, when no draws are left.
   */
  readonly remainingDraws?: number;
}

export interface LotteryRecord {
  /**
   * Made from the content if the server gives none, so that lists can tell their entries apart.
   */
  readonly id: string;
  readonly prizeName: string;
  readonly prizeType: PrizeType;
  readonly prizeIcon?: string;
  readonly time?: Date;
  /** The knowledge value won. */
  readonly amount: number;
}

export interface LotteryCarouselItem {
  readonly nickname: string;
  readonly prizeName: string;
}

export interface LotteryHomeData {
  readonly prizesInfo: LotteryPrizesInfo;
  readonly carousel: readonly LotteryCarouselItem[];
  readonly records: readonly LotteryRecord[];
}

export interface LotteryDrawResult {
  readonly prize: LotteryPrize;
  readonly remainingDraws?: number;
  /** The knowledge value after the draw, if the server tells it. */
  readonly balance?: number;
}

/**
 * Used if the cost is missing or 0, so a draw is never shown as free.
 */
const USUAL_COST = 100;
const PHYSICAL_NAMES = /盲盒|耳机|airpods|周边|摆件|文物|手表/i;
/**
 * A number counts only if it is exactly 1, with or without spaces: " 1 " matches, "10" and "21"
 * don't. The words match anywhere in the text.
 */
const PHYSICAL_TYPES = /^\s*1\s*$|phys|实物/i;

/** `source` tells from where the person came: 1 from a check-in. */
export async function getLotteryHome(source?: number): Promise<LotteryHomeData> {
  const record = await requestRecord("POST", "/api/v1/draw/home", { body: { source } });
  return {
    prizesInfo: readPrizesInfo(record),
    carousel: record.list(["carousel_list", "carousel", "carousels"], readCarouselItem),
    records: withContentIds(record.list(["record_list", "records"], readLotteryRecord)),
  };
}

export async function getLotteryPrizes(): Promise<LotteryPrizesInfo> {
  const reply = await requestReply("GET", "/api/v1/draw/prizes");
  // A reply `{ data: [...], cost: 200 }` gets its list copied to `prizes`, so that
  // `readPrizesInfo` finds the list and the cost in one record. If `data` is an object it is read
  // by itself, and without `data` the envelope is.
  const envelope = isRecord(reply) ? reply : { data: reply };
  const { data } = envelope;
  // If "data" is just the list of prizes, the cost is in the envelope beside it.
  const info = Array.isArray(data) ? { ...envelope, prizes: data } : (data ?? envelope);
  return readPrizesInfo(new RecordReader(info));
}

export async function getLotteryCarousel(): Promise<readonly LotteryCarouselItem[]> {
  const winners = await requestList("GET", "/api/v1/draw/carousel");
  return winners.list(["items", "list"], readCarouselItem);
}

export async function getLotteryRecords(page: number, size: number): Promise<Page<LotteryRecord>> {
  const records = await requestList("POST", "/api/v1/draw/records", { body: { page, size } });
  const items = records.list(["items", "item", "list", "records"], readLotteryRecord);
  // The ids are filled in before the page is built, as the records may come without any.
  return pageOfTotal(withContentIds(items), {
    page,
    size,
    total: records.optionalInteger("total"),
  });
}

export async function doDraw(once: PaidDecision): Promise<LotteryDrawResult> {
  // For a retry the caller has to pass the same `once`; a new one would pay for another draw.
  const record = new RecordReader(await request("POST", "/api/v1/draw/draw", { body: {}, once }));
  // An id or a name is enough to go on. Only if both are missing does the reply count as
  // unreadable.
  const prize = readDrawnPrize(record);
  // There may be a prize all the same, as after a lost answer.
  if (!prize.id && !prize.name) throw new NetworkError("响应格式错误");
  return {
    prize,
    remainingDraws: record.optionalInteger("remaining_count", "remaining_times"),
    balance: record.optionalInteger(
      "knowledge_balance",
      "knowledge_balance_after",
      "balance_after",
    ),
  };
}

export async function getSupport(): Promise<{ id: string; name: string }> {
  const record = await requestRecord("POST", "/api/v1/draw/support", { body: {} });
  const id = record.filledText("support_user_id");
  // Without the id there is nobody to write to, so this throws, whereas a missing name just gets a
  // general one.
  if (!id) throw new ApiError("未获取到客服信息，请稍后重试");
  return { id, name: record.filledText("support_user_name") ?? "官方客服" };
}

function readPrizesInfo(record: RecordReader): LotteryPrizesInfo {
  // `sort` is kept beside the prize only to order the list and is dropped afterwards. Sorts of 2
  // and 1 come out as 1, 2; prizes with equal numbers stay in the server's order, since the sort
  // is stable.
  const prizes = record.list(["prizes", "items", "list", "prize_list"], (prize) => ({
    prize: readPrize(prize),
    sort: prize.integer("sort"),
  }));
  return {
    prizes: prizes.toSorted((a, b) => a.sort - b.sort).map(({ prize }) => prize),
    costPerDraw: record.integer("cost_per_draw", "cost") || USUAL_COST,
    remainingDraws: record.optionalInteger(
      "remaining_draw_count",
      "remaining_count",
      "remaining_times",
      "count",
    ),
  };
}

/**
 * Missing numbers read as 0, so a physical prize without an amount has the value 0.
 */
function readPrize(record: RecordReader): LotteryPrize {
  const name = record.text("name", "prize_name");
  return {
    id: record.integer("id", "prize_id"),
    name,
    type: prizeTypeOf(record.text("type", "prize_type", "prize_type_snapshot", "prizeType"), name),
    icon: record.filledText("icon"),
    value: record.integer("value", "amount"),
  };
}

/**
 * Gathers a prize whose fields lie flat on the draw, as the fallback for a missing `prize` object.
 * It takes the id and name only under their prefixed names, so a plain `id` of the draw isn't
 * mistaken for the prize's.
 */
function readDrawnPrize(record: RecordReader): LotteryPrize {
  const outer = new RecordReader({
    type: record.value("type", "prize_type", "prize_type_snapshot"),
    id: record.value("prize_id"),
    name: record.value("prize_name"),
    icon: record.value("prize_icon"),
  });
  const prize = readPrize(record.inner("prize").or(outer));
  // What was really won replaces the listed value, which for a random prize is just the most it
  // can give: listed 10 with a reward of 30 gives 30. A missing reward reads as 0 and changes
  // nothing, and physical prizes keep their value.
  const amount = record.inner("reward").integer("amount");
  return prize.type === "virtual" && amount > 0 ? { ...prize, value: amount } : prize;
}

/**
 * The id may be empty here; both callers pass the records through `withContentIds`.
 */
function readLotteryRecord(record: RecordReader): LotteryRecord {
  const prizeName = record.text("prize_name_snapshot", "prize_name", "name");
  // The reward is either an object with its own `amount` or something else, and then the amount is
  // read from the record itself.
  const reward = record.value("reward_snapshot", "reward");
  return {
    id: record.text("id", "record_id"),
    prizeName,
    prizeType: prizeTypeOf(record.text("type", "prize_type", "prize_type_snapshot"), prizeName),
    prizeIcon: record.filledText("prize_icon"),
    time: record.date("created_at", "draw_time"),
    amount: (isRecord(reward) ? new RecordReader(reward) : record).integer("amount"),
  };
}

function readCarouselItem(record: RecordReader): LotteryCarouselItem {
  return {
    nickname: record.text("nickname", "user_nickname", "user_name"),
    prizeName: record.text("prize_name_snapshot", "prize_name", "name"),
  };
}

/**
 * One match is enough, and the name can outvote the type: "AIRPODS" with type 0 is physical.
 * "50学识值" with type 2 matches neither pattern and is virtual, as is anything unknown.
 */
function prizeTypeOf(type: string, name: string): PrizeType {
  return PHYSICAL_NAMES.test(name) || PHYSICAL_TYPES.test(type) ? "physical" : "virtual";
}
