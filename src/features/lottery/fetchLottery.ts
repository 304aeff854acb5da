import {
  getLotteryCarousel,
  getLotteryHome,
  getLotteryPrizes,
  getLotteryRecords,
  type LotteryHomeData,
} from "../../api/lottery";

const RECORDS = 5;

/** What the page shows. What the call for all of it leaves out is asked for part by part. */
export async function fetchLottery(source?: number): Promise<LotteryHomeData> {
  const home = await getLotteryHome(source).catch(() => undefined);
  if (home && home.prizesInfo.prizes.length > 0)
    return home.records.length > 0 ? home : { ...home, records: await latestRecords() };
  const [prizesInfo, carousel, records] = await Promise.all([
    getLotteryPrizes(),
    getLotteryCarousel().catch(() => []),
    latestRecords(),
  ]);
  return { prizesInfo, carousel, records };
}

const latestRecords = () =>
  getLotteryRecords(1, RECORDS).then(
    ({ items }) => items,
    () => [],
  );
