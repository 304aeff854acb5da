import { isPassing } from "../../api/ApiError";
import {
  doDraw,
  getLotteryPrizes,
  getLotteryRecords,
  type LotteryDrawResult,
  type LotteryHomeData,
  type LotteryRecord,
} from "../../api/lottery";

/** A draw may have counted with the answer lost on its way: then its prize is the newest record. */
export async function drawSurely(
  before: LotteryHomeData,
  once: string,
): Promise<LotteryDrawResult> {
  try {
    return await doDraw(once);
  } catch (failure) {
    const result = isPassing(failure) && (await drawSince(before).catch(() => undefined));
    if (!result) throw failure;
    return result;
  }
}

async function drawSince(before: LotteryHomeData): Promise<LotteryDrawResult | undefined> {
  const [{ prizes, remainingDraws }, { items }] = await Promise.all([
    getLotteryPrizes(),
    getLotteryRecords(1, 1),
  ]);
  const [newest] = items;
  const [known] = before.records;
  const left = before.prizesInfo.remainingDraws;
  // The records may have been missing from the page: an old prize must not pass for a new one.
  const hasCounted =
    left === undefined || remainingDraws === undefined
      ? known !== undefined
      : remainingDraws < left;
  if (!hasCounted || !newest || (known && isSame(newest, known))) return undefined;

  const { prizeName: name, prizeType: type, prizeIcon: icon, amount } = newest;
  const { id = -1, value = 0 } = prizes.find((prize) => prize.name === name) ?? {};
  return { prize: { id, name, type, icon, value: amount || value }, remainingDraws };
}

/** Not every server gives its records ids. */
const isSame = (one: LotteryRecord, other: LotteryRecord) =>
  one.id && other.id ? one.id === other.id : one.time?.getTime() === other.time?.getTime();
