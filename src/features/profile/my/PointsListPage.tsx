/*
 * Shows the person's points balance and, in swipeable tabs, the records of how it changed.
 * `PointsController` owns the tabs, the chosen index and the balance. Buttons and swipes both call
 * its `selectTab`, so they can't drift apart. Each tab draws its own paged list, with a substitute
 * for loading, failure or no records, and a pull refreshes through the controller rather than that
 * list alone.
 */
import { observer } from "mobx-react-lite";
import { useRef, useState } from "react";
import { type PointRecord, RecordType } from "../../../api/points";
import { session } from "../../../api/Session";
import { usePageController } from "../../../kernel/PageContext";
import type { PagedList } from "../../../kernel/PagedList";
import { Approach } from "../../../ui/Approach";
import { formatDateTime } from "../../../ui/format/formatDateTime";
import { ListEnd } from "../../../ui/ListEnd";
import { LoadFailed, NoData } from "../../../ui/NoData";
import { PullSpace } from "../../../ui/PullSpace";
import { PullToRefresh } from "../../../ui/PullToRefresh";
import { Spinner } from "../../../ui/Spinner";
import { SwipePager } from "../../../ui/SwipePager";
import { TitleBar } from "../../../ui/TitleBar";
import { PointsController } from "./PointsController";
import styles from "./PointsListPage.module.css";

/**
 * `initialPoints` is handed over once, when the controller is created. A balance of `null` or
 * `undefined` shows a dash, while 0 is shown as it is.
 */
export const PointsListPage = observer(({ initialPoints }: { initialPoints?: number }) => {
  const points = usePageController(() => new PointsController(initialPoints));
  const { tabs, index, balance } = points;

  return (
    <main className={styles.page}>
      <header className={styles.header}>
        <TitleBar title="我的积分" />
        <p className={styles.balance}>
          我的积分
          <strong>{balance ?? "—"}</strong>
        </p>
      </header>
      <nav className={styles.tabs} aria-label="积分明细">
        {tabs.map(({ title }, at) => (
          <button
            key={title}
            type="button"
            aria-current={at === index || undefined}
            onClick={() => points.selectTab(at)}
          >
            {title}
          </button>
        ))}
      </nav>
      <div className={styles.lists}>
        <SwipePager
          index={index}
          onIndexChange={(at) => points.selectTab(at)}
          pages={tabs.map(({ title, records }) => ({
            key: title,
            build: () => <Records records={records} onRefresh={() => points.refresh()} />,
          }))}
        />
      </div>
    </main>
  );
});

interface Props {
  records: PagedList<PointRecord>;
  onRefresh: () => Promise<void>;
}

/**
 * The key of `Approach` is the number of records, so each loaded page mounts a new one lower down.
 * When a list grows from 20 to 40 records, the fresh element can report being seen again and ask
 * for the next page.
 */
const Records = observer(({ records, onRefresh }: Props) => {
  const scroller = useRef<HTMLDivElement>(null);
  // Made once and kept for the life of the component. A later `onRefresh` isn't picked up, which
  // works because the function passed in calls the same controller each time.
  const [pull] = useState(() => new PullToRefresh(onRefresh));

  return (
    <div ref={scroller} className={styles.scroller}>
      <PullSpace pull={pull} scroller={scroller}>
        {records.items.length > 0 ? (
          <>
            <ul className={styles.records}>
              {records.items.map((record) => (
                <Row key={record.id} record={record} />
              ))}
              {records.canLoadMore && (
                <Approach
                  key={records.items.length}
                  reach="100vh"
                  onSeen={() => void records.loadMore()}
                />
              )}
            </ul>
            <ListEnd posts={records} />
          </>
        ) : (
          <Instead records={records} />
        )}
      </PullSpace>
    </div>
  );
});

/**
 * Stands in for the list while it has no records. Failure is checked first, then a list known to
 * be empty, and whatever remains counts as loading.
 */
const Instead = observer(({ records }: Pick<Props, "records">) => {
  if (records.hasFailed)
    return (
      <LoadFailed
        error={records.error}
        onRetry={() => session.requireLogin() && void records.retry()}
      />
    );
  // Being empty isn't the same as having no items yet: before the first answer the items are
  // missing too, and then the spinner below is right.
  if (records.isEmpty) return <NoData text="暂无积分记录" />;
  return (
    <p className={styles.loading}>
      <Spinner size={24} />
    </p>
  );
});

/**
 * The sign comes from the kind of record and the amount is made positive first. A spent 30
 * therefore reads "-30" whether `changeAmount` is 30 or -30.
 */
function Row({ record }: { record: PointRecord }) {
  const { recordType, description, createdAt, changeAmount } = record;
  // Any other type counts as points received, both for the sign and for the text used when there
  // is no description.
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
