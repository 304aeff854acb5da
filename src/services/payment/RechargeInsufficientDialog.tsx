/*
 * Tells the person that their points don't suffice and offers one package to buy. `show` opens the
 * dialog and waits for what its buttons hand to `pages.remove`: the offered package, which goes on
 * to `buyPoints`, or `OTHERS`, which opens the recharge page. The dialog loads the packages itself
 * and can be used for the other amounts before they arrive, or if they never do.
 */
import { observer } from "mobx-react-lite";
import { useState } from "react";
import { getActivePackages, type RechargePackage } from "../../api/orders";
import { Loaded } from "../../kernel/Loaded";
import { useEachVisit, usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { CloseButton } from "../../ui/CloseButton";
import { GradientButton } from "../../ui/GradientButton";
import { Icon } from "../../ui/Icon";
import { Overlay } from "../../ui/Overlay";
import coin from "../../ui/assets/points.svg";
import pile from "./assets/coin-pile.svg";
import { buyPoints } from "./buyPoints";
import styles from "./RechargeInsufficientDialog.module.css";

/**
 * Stands apart from a package and from undefined, so that one result can tell all three ways of
 * closing.
 */
const OTHERS = "others";

export const RechargeInsufficientDialog = {
  /** Resolves when the dialog closes, without waiting for the payment that may follow. */
  async show(): Promise<void> {
    // Closing without a choice gives undefined, and then neither branch below runs.
    const choice = await pages.openOverlay<RechargePackage | typeof OTHERS>(<Insufficient />);
    if (choice === OTHERS) void pages.open("/recharge/center");
    else if (choice) void buyPoints(choice);
  },
};

/**
 * Prefers the package marked `isFirst`, otherwise the cheapest: of 30, 6 and 98 yuan, the one for
 * 6. An empty list gives undefined. `toSorted` works on a copy, so the loaded list keeps its
 * order.
 */
function recommended(packages: readonly RechargePackage[]): RechargePackage | undefined {
  const byPrice = packages.toSorted((one, other) => one.price - other.price);
  return packages.find(({ isFirst }) => isFirst) ?? byPrice[0];
}

const Insufficient = observer(() => {
  const page = usePage();
  // Created in the state's initializer, so that renders share one `Loaded` and keep its answer.
  const [packages] = useState(() => new Loaded(getActivePackages));
  useEachVisit(() => void packages.refresh());
  const offer = recommended(packages.value ?? []);
  const isFirst = offer?.isFirst;
  // True only once there is an answer without packages or an error. While the first request runs,
  // both are undefined and the space stays empty, so the notice doesn't flash up before the offer.
  const isMissing = !offer && (packages.value ?? packages.error) !== undefined;

  return (
    <Overlay dismissible>
      <div className={styles.frame} role="dialog" aria-modal="true" aria-label="您当前积分不足">
        <div className={styles.card}>
          <img className={styles.pile} src={pile} alt="" width={140} height={112} />
          <h1>您当前积分不足</h1>
          {isFirst && <p className={styles.tag}>体验尝鲜</p>}
          <div className={styles.offer} data-first={isFirst}>
            {isMissing && <p>暂无推荐的充值额度</p>}
            {offer && (
              <>
                <span className={styles.points}>
                  <img src={coin} alt="" width={28} height={28} />
                  <strong>{offer.points}</strong>
                  澜朵积分
                </span>
                <span className={styles.price}>
                  <strong>{offer.price}</strong>元
                </span>
              </>
            )}
          </div>
          <button
            type="button"
            className={styles.others}
            onClick={() => pages.remove(page, OTHERS)}
          >
            其他档位充值
            <Icon name="chevronRight" size={16} />
          </button>
          <GradientButton disabled={!offer} onClick={() => pages.remove(page, offer)}>
            立即充值
          </GradientButton>
        </div>
        <CloseButton className={styles.close} size={20} />
      </div>
    </Overlay>
  );
});
