import { observer } from "mobx-react-lite";
import { type PointRecord, RecordType } from "../../../api/points";
import { session } from "../../../api/Session";
import { usePageController } from "../../../kernel/PageContext";
import type { PagedList } from "../../../kernel/PagedList";
import { ownBalance } from "../../../services/ownBalance";
import { formatDateTime } from "../../../ui/format/formatDateTime";
import { LoginFirst } from "../../../ui/LoginFirst";
import { NoData } from "../../../ui/NoData";
import { PagedView } from "../../../ui/PagedView";
import { SwipePager } from "../../../ui/SwipePager";
import { Tabs } from "../../../ui/Tabs";
import { TitleBar } from "../../../ui/TitleBar";
import { PointsController } from "./PointsController";
import styles from "./PointsListPage.module.css";

export const PointsListPage = observer(() => {
  const points = usePageController(() => new PointsController());
  const { tabs, index } = points;

  return (
    <main className={styles.page}>
      <header className={styles.header}>
        <TitleBar title="我的积分" />
        <p className={styles.balance}>
          我的积分
          <strong>{ownBalance.points ?? "—"}</strong>
        </p>
      </header>
      <Tabs
        label="积分明细"
        titles={tabs.map(({ title }) => title)}
        index={index}
        onSelect={(at) => points.selectTab(at)}
        className={styles.tabs}
      />
      <SwipePager
        index={index}
        onIndexChange={(at) => points.selectTab(at)}
        pages={tabs.map(({ title, records }) => ({
          key: title,
          build: () => <Records points={points} records={records} />,
        }))}
      />
    </main>
  );
});

interface Props {
  points: PointsController;
  records: PagedList<PointRecord>;
}

const Records = observer(({ points, records }: Props) => {
  if (!session.isAuthenticated) return <LoginFirst text="登录后查看积分记录" />;
  return (
    <PagedView
      list={records}
      empty={<NoData text="暂无积分记录" />}
      onRefresh={() => points.refresh()}
    >
      {(items) => (
        <ul className={styles.records}>
          {items.map((record) => (
            <Row key={record.id} record={record} />
          ))}
        </ul>
      )}
    </PagedView>
  );
});

function Row({ record }: { record: PointRecord }) {
  const { recordType, description, createdAt, changeAmount } = record;
  const isSpent = recordType === RecordType.consume;
  return (
    <li>
      <span>
        {description || (isSpent ? "消耗积分" : "获得积分")}
        <time>{formatDateTime(createdAt)}</time>
      </span>
      <strong data-spent={isSpent}>
        {isSpent ? "-" : "+"}
        {Math.abs(changeAmount)}
      </strong>
    </li>
  );
}
