/*
 * Lays out the check-in centre: the balance, the week of check-ins, a way to the lottery, the
 * daily tasks and the exchange tiers. One controller serves both lists, while the balance and the
 * check-in state come from shared services that other pages can use too. Being observers, the
 * parts render again when the values they read change.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../../api/Session";
import { usePageController, useReturn } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import treasure from "../../../services/checkIn/assets/treasure.svg";
import { CheckInButton } from "../../../services/checkIn/CheckInButton";
import { checkIn } from "../../../services/checkIn/CheckInController";
import { CheckInDays } from "../../../services/checkIn/CheckInDays";
import { ownBalance } from "../../../services/ownBalance";
import { RecordsSheet } from "../../../services/records/RecordsSheet";
import { CountingFigure } from "../../../ui/CountingFigure";
import { Icon } from "../../../ui/Icon";
import { TitleBar } from "../../../ui/TitleBar";
import { useComeback } from "../../../ui/useComeback";
import { CheckInCenterController } from "./CheckInCenterController";
import styles from "./CheckInCenterPage.module.css";
import { DailyTasksSection } from "./DailyTasksSection";
import { ExchangeSection } from "./ExchangeSection";

/**
 * The controller belongs to the page and not to a single render. Coming back to the page loads
 * again, since a page opened on top, such as the lottery, may have changed the balance. The error
 * handed to useComeback can come from the tasks or the tiers.
 */
export const CheckInCenterPage = observer(() => {
  const center = usePageController(() => new CheckInCenterController());
  useReturn(() => void center.refresh());
  useComeback(center.error, () => center.refresh());

  return (
    <main className={styles.page}>
      <div className={styles.scene} />
      <div className={styles.bar}>
        <TitleBar title="签到中心">
          <button type="button" onClick={() => void showRecords()}>
            明细
          </button>
        </TitleBar>
      </div>
      <header className={styles.header}>
        <p>我的学识值</p>
        <strong>
          <CountingFigure value={ownBalance.knowledge} />
        </strong>
      </header>
      <Week />
      <button type="button" className={styles.lottery} onClick={() => void pages.open("/lottery")}>
        <img src={treasure} alt="" width={76} height={76} />
        <span>
          <strong>学识抽好礼</strong>
          每抽必中，耳机手表等你来
        </span>
        <b>
          去抽奖
          <Icon name="chevronRight" size={14} />
        </b>
      </button>
      <DailyTasksSection center={center} />
      <ExchangeSection center={center} />
    </main>
  );
});

/**
 * Records belong to a person, so a guest is asked to log in first, and the sheet stays closed if
 * that doesn't succeed.
 */
async function showRecords(): Promise<void> {
  if (await session.login()) await RecordsSheet.show("knowledge");
}

/**
 * Shows a dash until the check-in state is known, so that a missing number doesn't look like a
 * lost streak.
 */
const Week = observer(() => (
  <section className={`${styles.card} ${styles.week}`}>
    <h2>
      已连续签到<em>{checkIn.isKnown ? checkIn.continuousDays : "—"}</em>天
    </h2>
    <CheckInDays className={styles.days} />
    <CheckInButton className={styles.button} onGuest={() => void session.login()} />
    <footer>
      <button type="button" onClick={() => void pages.open("/check-in/points-rules")}>
        学识值规则
      </button>
      <button type="button" onClick={() => void pages.open("/check-in/check-rules")}>
        签到规则
      </button>
    </footer>
  </section>
));
