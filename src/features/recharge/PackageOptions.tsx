/*
 * Lets the person pick a recharge package, with the first recharge offer ahead of the others. The
 * center owns the packages and the selection; this component only shows them and reports taps.
 * Until there is something to choose from, it shows placeholders, an error with a retry, or a note
 * that there is nothing.
 */
import { observer } from "mobx-react-lite";
import type { RechargePackage } from "../../api/orders";
import coin from "../../ui/assets/points.svg";
import { LoadFailed, NoData } from "../../ui/NoData";
import styles from "./PackageOptions.module.css";
import type { RechargeCenterController } from "./RechargeCenterController";

const PLACES = 7;

export const PackageOptions = observer(({ center }: { center: RechargeCenterController }) => {
  const { packages, firstRecharge, dailyPackages, selected } = center;
  const { value, error } = packages;
  // Loading means neither a value nor an error. Packages that are already there stay visible even
  // if an error is set too.
  if (!value && error === undefined) return <Places />;
  if (!value) return <LoadFailed error={error} onRetry={() => void packages.refresh()} />;
  if (value.length === 0) return <NoData text="暂无可充值的额度" />;

  const optionFor = (each: RechargePackage) => ({
    type: "button" as const,
    "aria-pressed": each === selected,
    onClick: () => center.select(each),
  });
  return (
    <div className={styles.options}>
      {firstRecharge && (
        <button {...optionFor(firstRecharge)} className={styles.first}>
          <span>首次充值</span>
          <b>
            {formatPrice(firstRecharge.price)}
            <small>元</small>
          </b>
          <Points count={firstRecharge.points} />
        </button>
      )}
      {dailyPackages.map((each) => (
        <button key={each.ruleId} {...optionFor(each)}>
          <Points count={each.points} />
          <small>¥{formatPrice(each.price)}</small>
        </button>
      ))}
    </div>
  );
});

const Points = ({ count }: { count: number }) => (
  <strong>
    <img src={coin} alt="积分" width={20} height={20} />
    {count}
  </strong>
);

/**
 * Mimics the loaded layout to limit jumping: one place styled like the first recharge offer and
 * six plain ones.
 */
const Places = () => (
  <div className={styles.options} role="progressbar" aria-label="加载中">
    {Array.from({ length: PLACES }, (_, index) => (
      <span key={index} className={index === 0 ? styles.first : undefined} />
    ))}
  </div>
);

/** Formats a price in yuan, such as 149, 9.9 or 0.50. */
export const formatPrice = (yuan: number): string => (yuan < 1 ? yuan.toFixed(2) : String(yuan));
