/*
 * Shows one button for each billing period, with the price of the given tier. The chosen period
 * lives in the `MemberController`, so it survives a change of tier while the prices follow the new
 * one.
 */
import { observer } from "mobx-react-lite";
import type { BillingPeriod } from "../../api/orders";
import type { MemberController } from "./MemberController";
import styles from "./PeriodSelector.module.css";
import { PERIODS, type SoldTier } from "./tiers";

interface Props {
  member: MemberController;
  tier: SoldTier;
}

export const PeriodSelector = observer(({ member, tier }: Props) => (
  <div className={styles.periods} data-tier={tier.id}>
    {(Object.keys(PERIODS) as BillingPeriod[]).map((period) => {
      // `saving` is optional: the monthly offers have none, so their button shows no mark.
      const { price, saving } = tier.offers[period];
      return (
        <button
          key={period}
          type="button"
          aria-pressed={period === member.period}
          onClick={() => member.selectPeriod(period)}
        >
          {PERIODS[period]}
          <strong>¥{price}</strong>
          {saving && <mark>{saving}</mark>}
        </button>
      );
    })}
  </div>
));
