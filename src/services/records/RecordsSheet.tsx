/*
 * Opens a sheet with the person's balance and records in one currency. The balance is read from
 * the shared `ownBalance`, which the sheet's `RecordsController` refreshes, so the figure and the
 * list below it follow the same source.
 */
import { observer } from "mobx-react-lite";
import { usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { BottomSheet } from "../../ui/BottomSheet";
import { CountingFigure } from "../../ui/CountingFigure";
import { SheetHeader } from "../../ui/SheetHeader";
import { type Currency, NAMES, ownBalance } from "../ownBalance";
import { RecordsController } from "./RecordsController";
import styles from "./RecordsSheet.module.css";
import { RecordTabs } from "./RecordTabs";

/**
 * The order here is the order of the tabs, and the first one is shown at the start. `as const`
 * keeps the exact words, which the controller accepts only as keys of its own kinds.
 */
const KINDS = {
  points: ["all", "recharge", "earn", "consume"],
  /** Without "recharge", since knowledge value can't be bought. */
  knowledge: ["all", "earn", "consume"],
} as const;

export const RecordsSheet = {
  show: (currency: Currency) => pages.openOverlay<void>(<Sheet currency={currency} />),
};

const Sheet = observer(({ currency }: { currency: Currency }) => {
  const controller = usePageController(() => new RecordsController(currency, KINDS[currency]));
  const title = `我的${NAMES[currency]}`;

  return (
    <BottomSheet label={title}>
      <div className={styles.sheet}>
        <SheetHeader title={title} />
        <p className={styles.balance}>
          <CountingFigure value={ownBalance[currency]} />
        </p>
        <RecordTabs controller={controller} />
      </div>
    </BottomSheet>
  );
});
