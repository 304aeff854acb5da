/*
 * Runs the lottery page: it loads the prizes, winners and records, takes the payment for a draw
 * and leads the light to the prize. A draw passes from draw() through askForPrize() to lightUp(),
 * whose timer ends the run, refreshes the page's data and opens the result. Because answers may
 * arrive after the page was covered or closed or the person has changed, each is checked against
 * the state at that time before anything is shown. The balance and records stay as they were while
 * the light runs.
 */
import { makeAutoObservable, observableRef } from "mobx";
import { messageOf } from "../../api/ApiError";
import {
  getLotteryCarousel,
  getLotteryHome,
  getLotteryPrizes,
  getLotteryRecords,
  type LotteryDrawResult,
  type LotteryHomeData,
  type LotteryPrize,
} from "../../api/lottery";
import { winnerLine } from "./lotteryTexts";
import { session } from "../../api/Session";
import { Loaded } from "../../kernel/Loaded";
import { Scope } from "../../kernel/Scope";
import { isMotionUnwanted } from "../../platform/isMotionUnwanted";
import { LastingKey } from "../../saved/LastingKey";
import { onNewDay } from "../../services/onNewDay";
import { ownBalance } from "../../services/ownBalance";
import { CustomSnackBar } from "../../ui/CustomSnackBar";
import { priceAmong } from "../../ui/priceAmong";
import { spend } from "../../ui/spend";
import { inBoardOrder, USUAL_PRIZES } from "./board";
import { InsufficientBalanceDialog } from "./components/InsufficientBalanceDialog";
import { PrizeResultDialog } from "./components/PrizeResultDialog";
import { drawSurely } from "./drawSurely";
import { type LightRun, restingLight, runningLight } from "./runningLight";

/**
 * Both the number of records asked for and the number shown.
 */
const RECORDS = 5;
/**
 * A refusal is known to be about the balance only by its text, so these words have to match the
 * server's messages.
 */
const SHORTAGE = /余额不足|学识值不足|学识不足/;

/** The server chooses the prize. The light on the board only leads there. */
export class LotteryController {
  readonly scope = new Scope();
  run: LightRun | undefined = undefined;
  readonly #home = new Loaded(() => fetchLottery(this.source));
  /**
   * Reads #home, so it has to be declared after it.
   */
  readonly #price = priceAmong(this.#home, ({ prizesInfo }) => prizesInfo.costPerDraw);
  readonly #drawKey = new LastingKey("lottery");
  #isCovered = false;
  /**
   * Does nothing until a run has started, so endRun() can be called at any time.
   */
  #cancelRun = () => {};

  /** `source` tells the server from where the person came. */
  constructor(readonly source?: number) {
    makeAutoObservable(this, { run: observableRef });
  }

  onOpen(): void {
    void this.refresh();
    this.scope.add(session.onPersonChange(() => this.changePerson()));
    onNewDay(this.scope, () => void this.refresh());
    // If the page closes while the light is running, the balance hasn't been refreshed yet.
    this.scope.add(() => void ownBalance.refresh());
  }

  get prizes(): readonly LotteryPrize[] {
    const { prizes = [] } = this.#home.value?.prizesInfo ?? {};
    // The usual prizes are only for show: draw() looks at the loaded ones and refuses without
    // them.
    return prizes.length > 0 ? inBoardOrder(prizes) : USUAL_PRIZES;
  }

  /** In 学识值 (knowledge value). */
  get costPerDraw(): number | undefined {
    return this.#price.value;
  }

  get remainingDraws(): number | undefined {
    return this.#home.value?.prizesInfo.remainingDraws;
  }

  get winners(): readonly string[] {
    const winners = this.#home.value?.carousel ?? [];
    // Leaves out entries with neither a name nor a prize.
    return winners.filter(({ nickname, prizeName }) => nickname || prizeName).map(winnerLine);
  }

  get records() {
    return this.#home.value?.records.slice(0, RECORDS);
  }

  get error(): unknown {
    return this.#home.error;
  }

  /**
   * Covers both phases of a draw: the key is busy while the server is asked, and run is set while
   * the light moves.
   */
  get isDrawing(): boolean {
    return this.#drawKey.use.isBusy || this.run !== undefined;
  }

  async draw(): Promise<void> {
    // isDrawing is read after the login, since another draw may have begun during that wait.
    if (!(await session.login()) || this.isDrawing) return;
    const home = this.#home.value;
    if (!home?.prizesInfo.prizes.length) {
      void this.refresh();
      return CustomSnackBar.showCenterToast("奖品加载中，请稍候");
    }
    // Only a known 0 stops the draw. If the number is undefined, the server decides.
    if (this.remainingDraws === 0) return CustomSnackBar.showCenterToast("剩余抽奖机会已用完");
    // An unknown balance passes as well. A refusal by the server then leads to the same dialog
    // through askForPrize().
    if (ownBalance.knowledge !== undefined && ownBalance.knowledge < this.costPerDraw!)
      return InsufficientBalanceDialog.show();
    await this.askForPrize(home);
  }

  /** Stops the running light, so that the prize doesn't pop up over the page that covers this one. */
  cover(): void {
    this.#isCovered = true;
    this.endRun();
  }

  uncover(): void {
    this.#isCovered = false;
  }

  async refresh(): Promise<void> {
    // Without a login nothing is loaded, and the board shows the usual prizes.
    if (!session.isAuthenticated) return;
    await Promise.all([this.#home.refresh(), ownBalance.refresh()]);
  }

  private changePerson(): void {
    // Clears the data first, so that the next person doesn't see the records of the one before
    // while theirs load.
    this.#home.set(undefined);
    this.endRun();
    void this.refresh();
  }

  private async askForPrize(home: LotteryHomeData): Promise<void> {
    // Remembers who pays, since the person may change during the wait.
    const ownerId = session.currentUser?.id;
    const isOwn = () => session.currentUser?.id === ownerId;
    const isWatched = () => !this.#isCovered && !this.scope.ended && isOwn();
    try {
      const result = await spend(
        { price: this.#price, currency: "学识值", key: this.#drawKey },
        (once) => drawSurely(home.prizesInfo.prizes, once),
      );
      if (!result || !isOwn()) return;
      // Counts the draw even if the page is covered. The number of draws left doesn't give away
      // the prize.
      this.#takeDraw(result);
      // With nobody watching there is no light and no dialog, so nothing is left to spoil and the
      // new data can load at once.
      if (isWatched()) this.lightUp(result);
      else void this.refresh();
    } catch (failure) {
      const text = messageOf(failure, "抽奖失败，请稍后重试");
      // The balance shown was too high, so it is corrected even if the page is covered.
      if (SHORTAGE.test(text)) await ownBalance.refresh();
      if (!isWatched()) return;
      if (SHORTAGE.test(text)) await InsufficientBalanceDialog.show();
      else CustomSnackBar.showCenterToast(text);
    }
  }

  #takeDraw(result: LotteryDrawResult): void {
    const home = this.#home.value;
    if (!home) return;
    const left = home.prizesInfo.remainingDraws;
    // The server's number counts, even if it is 0. Otherwise 3 becomes 2, while 0 and undefined
    // stay as they are.
    const remainingDraws = result.remainingDraws ?? (left && left - 1);
    this.#home.set({ ...home, prizesInfo: { ...home.prizesInfo, remainingDraws } });
  }

  private lightUp(result: LotteryDrawResult): void {
    const index = this.prizes.findIndex(({ id }) => id === result.prize.id);
    // The prize may not be on the board, for instance if its id is -1 because drawSurely() found
    // no prize of that name. The light then has no landing place.
    const landing = index < 0 ? undefined : index;
    this.run = isMotionUnwanted()
      ? restingLight(landing)
      : runningLight(this.prizes.length, landing);
    // Kept so that endRun() can stop the timer, and with it the result dialog, when the page is
    // covered or the person changes.
    this.#cancelRun = this.scope.after(this.run.durationMs, () => {
      this.endRun();
      // Refreshes only now, since the new balance and the records would have revealed the prize.
      void this.refresh();
      void PrizeResultDialog.show(result);
    });
  }

  private endRun(): void {
    this.#cancelRun();
    this.run = undefined;
  }
}

/**
 * Asks for everything in one call and falls back to three separate ones if that fails or brings no
 * prizes. Winners and records may fail and are then empty, but a failure to get the prizes
 * rejects, as the board needs them.
 */
async function fetchLottery(source?: number): Promise<LotteryHomeData> {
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
