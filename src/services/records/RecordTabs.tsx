/*
 * Shows the records of one currency as tabs whose pages can also be swiped. The
 * `RecordsController` owns the tabs, their paged lists and the chosen index, and these components
 * only display them and hand taps, swipes and refreshes back. Because the components are
 * observers, a change of index or login redraws them without further wiring.
 */
import { observer } from "mobx-react-lite";
import { type PointRecord, RecordType } from "../../api/points";
import { session } from "../../api/Session";
import type { PagedList } from "../../kernel/PagedList";
import { formatDateTime } from "../../ui/format/formatDateTime";
import { LoginFirst } from "../../ui/LoginFirst";
import { NoData } from "../../ui/NoData";
import { PagedView } from "../../ui/PagedView";
import { SwipePager } from "../../ui/SwipePager";
import { Tabs } from "../../ui/Tabs";
import { type Currency, NAMES } from "../ownBalance";
import styles from "./RecordTabs.module.css";
import type { RecordsController } from "./RecordsController";

interface Props {
  controller: RecordsController;
  className?: string | undefined;
}

/**
 * A given `className` replaces the default look of the tabs and isn't added to it.
 */
export const RecordTabs = observer(({ controller, className = styles.segments }: Props) => {
  const { currency, tabs, index } = controller;
  // Tabs and pager share this handler and the same index, so a tap moves the page and a swipe
  // moves the tab. Both also load the newly shown list.
  const selectTab = (at: number) => controller.selectTab(at);

  return (
    <>
      <Tabs
        label={`${NAMES[currency]}明细`}
        titles={tabs.map(({ title }) => title)}
        index={index}
        onSelect={selectTab}
        className={className}
      />
      <SwipePager
        index={index}
        onIndexChange={selectTab}
        pages={tabs.map(({ title, records }) => ({
          key: title,
          build: () => <Records controller={controller} records={records} />,
        }))}
      />
    </>
  );
});

interface RecordsProps {
  controller: RecordsController;
  records: PagedList<PointRecord>;
}

const Records = observer(({ controller, records }: RecordsProps) => {
  const name = NAMES[controller.currency];
  // Reads the session inside an observer, so the list takes the place of this hint as soon as
  // somebody signs in.
  if (!session.isAuthenticated) return <LoginFirst text={`登录后查看${name}记录`} />;
  return (
    <PagedView
      list={records}
      empty={<NoData text="暂无记录" />}
      onRefresh={() => controller.refresh()}
    >
      {(items) => (
        <ul className={styles.records}>
          {items.map((record) => (
            <Row key={record.id} currency={controller.currency} record={record} />
          ))}
        </ul>
      )}
    </PagedView>
  );
});

function Row({ currency, record }: { currency: Currency; record: PointRecord }) {
  // An empty description falls back to a general phrase made of the direction and the currency's
  // name.
  const { recordType, description, createdAt, changeAmount } = record;
  const isSpent = recordType === RecordType.consume;
  // The sign comes from the record type and not from the number, so a consumed 30 shows as "-30"
  // whether it arrives as 30 or -30. An amount of zero shows as a plain "0" without a sign, since
  // `&&` then yields the number itself.
  const amount = Math.abs(changeAmount);
  const sign = isSpent ? "-" : "+";
  return (
    <li>
      <span>
        {description || `${isSpent ? "消耗" : "获得"}${NAMES[currency]}`}
        <time>{formatDateTime(createdAt) || "—"}</time>
      </span>
      <strong data-spent={isSpent}>{amount && `${sign}${amount}`}</strong>
    </li>
  );
}
