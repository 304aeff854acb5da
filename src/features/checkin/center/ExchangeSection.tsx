/*
 * Lists the tiers at which 学识值 can be exchanged for points, and hands a tap to the controller,
 * which does the spending and updates the counts shown here.
 */
import { observer } from "mobx-react-lite";
import type { ExchangeRule } from "../../../api/points";
import points from "../../../ui/assets/points.svg";
import type { CheckInCenterController } from "./CheckInCenterController";
import styles from "./rows.module.css";

/**
 * Retry appears only when there are no tiers to show. It loads everything, as the error may also
 * come from the tasks.
 */
export const ExchangeSection = observer(({ center }: { center: CheckInCenterController }) => (
  <section className={styles.card}>
    <h2>积分兑换</h2>
    {center.tiers.length === 0 && center.error !== undefined && (
      <button type="button" className={styles.retry} onClick={() => void center.refresh()}>
        加载失败，点击重试
      </button>
    )}
    <ul>
      {center.tiers.map((tier) => (
        <Tier key={tier.id} center={center} tier={tier} />
      ))}
    </ul>
  </section>
));

interface Props {
  center: CheckInCenterController;
  tier: ExchangeRule;
}

const Tier = observer(({ center, tier }: Props) => {
  const { availableQuota, remainingTimes, totalTimes } = tier;
  // Read from the shared spending and not from the tier, so that the row and the exchange go by
  // one price.
  const { price } = center.spendingOn(tier);
  const isExhausted = remainingTimes < 1;
  // Counts what is used, not what is left: a total of 5 with 3 remaining shows (2/5).
  return (
    <li>
      <img className={styles.icon} src={points} alt="" />
      <div>
        <strong>
          {availableQuota}积分 ({totalTimes - remainingTimes}/{totalTimes})
        </strong>
        <small>
          <span className={styles.reward}>{price.value}</span>学识值
        </small>
      </div>
      <button
        type="button"
        data-state={isExhausted ? "done" : "exchange"}
        disabled={isExhausted}
        onClick={() => void center.exchange(tier)}
      >
        {isExhausted ? "已兑换" : "去兑换"}
      </button>
    </li>
  );
});
