import {
  getLotteryCarousel,
  getLotteryHome,
  getLotteryPrizes,
  getLotteryRecords,
  type LotteryHomeData,
} from "../../api/lottery";

const RECORDS = 5;

/** What the page shows. When the call for all of it fails, its parts are asked for one by one. */
export async function fetchLottery(source?: number): Promise<LotteryHomeData> {
  const home = await getLotteryHome(source).catch(() => undefined);
  if (home && home.prizesInfo.prizes.length > 0) return home;
  const [prizesInfo, carousel, records] = await Promise.all([
    getLotteryPrizes(),
    getLotteryCarousel().catch(() => []),
    getLotteryRecords(1, RECORDS).then(
      ({ items }) => items,
      () => [],
    ),
  ]);
  return { prizesInfo, carousel, records };
}
