/*
 * Shows the points balance above tabs of records. The two have separate sources: the figure comes
 * from the shared `ownBalance`, the records from a controller created for this page. As an
 * observer, the page draws the figure again when the balance changes, without involving the
 * records.
 */
import { observer } from "mobx-react-lite";
import { usePageController, useReturn } from "../../../kernel/PageContext";
import { ownBalance } from "../../../services/ownBalance";
import { RecordsController } from "../../../services/records/RecordsController";
import { RecordTabs } from "../../../services/records/RecordTabs";
import { CountingFigure } from "../../../ui/CountingFigure";
import { TitleBar } from "../../../ui/TitleBar";
import styles from "./PointsListPage.module.css";

export const PointsListPage = observer(() => {
  const records = usePageController(
    () => new RecordsController("points", ["all", "earn", "consume"]),
  );
  useReturn(() => records.show());

  return (
    <main className={styles.page}>
      <header className={styles.header}>
        <TitleBar title="我的积分" />
        <p className={styles.balance}>
          我的积分
          <strong>
            <CountingFigure value={ownBalance.points} />
          </strong>
        </p>
      </header>
      <RecordTabs controller={records} className={styles.tabs} />
    </main>
  );
});
