/*
 * Draws a prize and, if the answer to the draw doesn't tell which, works it out from the newest
 * draw record.
 */
import { doSurely } from "../../api/doSurely";
import {
  doDraw,
  getLotteryRecords,
  type LotteryDrawResult,
  type LotteryPrize,
  type LotteryRecord,
} from "../../api/lottery";
import type { PaidDecision } from "../../kernel/Decision";

export function drawSurely(
  prizes: readonly LotteryPrize[],
  once: PaidDecision,
): Promise<LotteryDrawResult> {
  return doSurely({
    act: () => doDraw(once),
    look: async () => (await getLotteryRecords(1, 1)).items,
    // Compares the newest records of two looks. The same one twice means no draw was recorded; a
    // first record ever counts as new.
    resultBetween: ([known], [newest]) =>
      newest && !(known && isSame(newest, known)) ? { prize: prizeOf(newest, prizes) } : undefined,
  });
}

function prizeOf(record: LotteryRecord, prizes: readonly LotteryPrize[]): LotteryPrize {
  const { prizeName: name, prizeType: type, prizeIcon: icon, amount } = record;
  // A record is matched to a prize by name, and -1 stands for no match. An amount of 0 gives way
  // to the prize's value.
  const { id = -1, value = 0 } = prizes.find((prize) => prize.name === name) ?? {};
  return { id, name, type, icon, value: amount || value };
}

/** Compares the times, too, since an id may only be the record's position in the list. */
const isSame = (one: LotteryRecord, other: LotteryRecord) =>
  one.id === other.id && one.time?.getTime() === other.time?.getTime();
