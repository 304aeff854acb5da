/*
 * Shows all of the person's lottery records in a paged list, or a prompt to log in. The controller
 * loads the records and PagedView displays them, with NoPrizes standing in when there are none. As
 * an observer, the page switches between list and prompt when the login changes.
 */
import { observer } from "mobx-react-lite";
import { session } from "../../../api/Session";
import { usePageController, useReturn } from "../../../kernel/PageContext";
import { pages } from "../../../kernel/PageStack";
import gift from "../../../services/checkIn/assets/gift.svg";
import { GradientButton } from "../../../ui/GradientButton";
import { LoginFirst } from "../../../ui/LoginFirst";
import { PagedView } from "../../../ui/PagedView";
import { TitleBar } from "../../../ui/TitleBar";
import { PrizeRecord } from "../components/PrizeRecord";
import { LotteryRecordsController } from "./LotteryRecordsController";
import styles from "./LotteryRecordsPage.module.css";

export const LotteryRecordsPage = observer(() => {
  const controller = usePageController(() => new LotteryRecordsController());
  const { records } = controller;
  // Catches up on return, as the list may have grown or the person may have logged in meanwhile.
  useReturn(() => controller.show());

  return (
    <main className={styles.page}>
      <TitleBar title="全部中奖记录" />
      {session.isAuthenticated ? (
        <PagedView list={records} empty={<NoPrizes />}>
          {(items) => (
            <ul className={styles.records}>
              {items.map((record) => (
                <PrizeRecord key={record.id} record={record} />
              ))}
            </ul>
          )}
        </PagedView>
      ) : (
        <LoginFirst text="登录后查看中奖记录" />
      )}
    </main>
  );
});

/**
 * The button goes back one page instead of opening the lottery, which fits because LotteryPage
 * opens this list on top of itself.
 */
const NoPrizes = () => (
  <div className={styles.empty}>
    <img src={gift} alt="" width={96} height={96} />
    <strong>暂无中奖记录</strong>
    <p>还没有中奖记录，快去抽奖吧～</p>
    <GradientButton onClick={() => void pages.back()}>去抽奖</GradientButton>
  </div>
);
