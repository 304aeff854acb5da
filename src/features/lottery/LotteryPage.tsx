/*
 * Lays out the lottery page: the board with its winners, the draw button, the draws left and
 * balance, and the latest records. All data comes from LotteryController except for the balance,
 * which is read from ownBalance directly. The page tells the controller when it is covered and
 * uncovered and when the person returns. The button and the records are observers of their own, so
 * a change that only they read doesn't render the whole page again.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../api/Session";
import { usePageController, usePageEvents, useReturn } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { ownBalance } from "../../services/ownBalance";
import { CountingFigure } from "../../ui/CountingFigure";
import { Icon } from "../../ui/Icon";
import { LoginFirst } from "../../ui/LoginFirst";
import { LoadFailed } from "../../ui/NoData";
import { Spinner } from "../../ui/Spinner";
import { TitleBar } from "../../ui/TitleBar";
import star from "./assets/star.svg";
import title from "./assets/title.svg";
import { PrizeBoard } from "./components/PrizeBoard";
import { PrizeRecord } from "./components/PrizeRecord";
import { WinnersMarquee } from "./components/WinnersMarquee";
import { LotteryController } from "./LotteryController";
import styles from "./LotteryPage.module.css";

export const LotteryPage = observer(({ source }: { source?: number | undefined }) => {
  // The source is passed on only when the controller is made.
  const lottery = usePageController(() => new LotteryController(source));
  // Both are needed: without uncover(), later draws would still be paid but would bring neither
  // the light nor the result dialog.
  usePageEvents({ covered: () => lottery.cover(), uncovered: () => lottery.uncover() });
  // Doesn't refresh during a draw, since the new balance and the records would reveal the prize.
  useReturn(() => !lottery.isDrawing && void lottery.refresh());
  // Undefined until the data has loaded, which shows as a dash, whereas 0 shows as 0.
  const { remainingDraws } = lottery;

  return (
    <main className={styles.page}>
      <div className={styles.bar}>
        <TitleBar title="抽奖" />
      </div>
      <div className={styles.stage}>
        <img className={styles.title} src={title} alt="学识抽好礼" />
        <p className={styles.subtitle}>每抽必中，学识值换惊喜</p>
        <button
          type="button"
          className={styles.rules}
          onClick={() => void pages.open("/lottery/rules")}
        >
          规则
        </button>
        <div className={styles.board}>
          <div className={styles.winners}>
            <WinnersMarquee lines={lottery.winners} />
          </div>
          <PrizeBoard prizes={lottery.prizes} run={lottery.run} />
        </div>
        <DrawButton lottery={lottery} />
        <p className={styles.left}>
          <span>
            剩余抽奖机会：<b>{remainingDraws ?? "—"}次</b>
          </span>
          <span>
            我的学识值：
            <b>
              <CountingFigure value={ownBalance.knowledge} />
            </b>
          </span>
        </p>
      </div>
      <section className={styles.records}>
        <header>
          <h2>我的中奖记录</h2>
          <button type="button" onClick={() => void pages.open("/lottery/records")}>
            全部记录
            <Icon name="chevronRight" size={14} />
          </button>
        </header>
        <LatestRecords lottery={lottery} />
      </section>
    </main>
  );
});

/**
 * Goes through the states in order: signed out, failed, then the list. While records is undefined
 * and there is no error, the list is empty and the text for no prizes stays away, as that needs a
 * loaded list of length 0.
 */
const LatestRecords = observer(({ lottery }: { lottery: LotteryController }) => {
  const { records, error } = lottery;
  if (!session.isAuthenticated) return <LoginFirst text="登录后查看中奖记录" />;
  // An error shows only if there are no records, so a failed refresh leaves the earlier ones in
  // view.
  if (!records && error) return <LoadFailed error={error} onRetry={() => void lottery.refresh()} />;
  return (
    <>
      {records?.length === 0 && (
        <p className={styles.none}>
          <strong>暂无中奖记录</strong>
          还没有中奖记录，快来成为第一个中奖的人吧～
        </p>
      )}
      <ul>
        {records?.map((record) => (
          <PrizeRecord key={record.id} record={record} />
        ))}
      </ul>
      <small>此处仅展示最新的五条中奖记录</small>
    </>
  );
});

/**
 * Disabled for the whole draw, but the spinner shows only until the light starts, while the server
 * is being asked. A price that isn't known yet is shown as 100.
 */
const DrawButton = observer(({ lottery }: { lottery: LotteryController }) => (
  <button
    type="button"
    className={styles.draw}
    disabled={lottery.isDrawing}
    onClick={() => void lottery.draw()}
  >
    {[0, 1, 2].map((place) => (
      <img key={place} src={star} alt="" />
    ))}
    {lottery.isDrawing && !lottery.run ? <Spinner label="抽奖中" /> : <strong>立即抽奖</strong>}
    <small>{lottery.costPerDraw ?? 100}学识值抽一次</small>
  </button>
));
