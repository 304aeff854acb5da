import { observer } from "mobx-react-lite";
import { usePageController, useReturn } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { ownBalance } from "../../services/ownBalance";
import pile from "../../services/payment/assets/coin-pile.svg";
import { RecordsSheet } from "../../services/records/RecordsSheet";
import { CountingFigure } from "../../ui/CountingFigure";
import { GradientButton } from "../../ui/GradientButton";
import { TitleBar } from "../../ui/TitleBar";
import { formatPrice, PackageOptions } from "./PackageOptions";
import { RechargeCenterController } from "./RechargeCenterController";
import styles from "./RechargeCenterPage.module.css";

export const RechargeCenterPage = observer(() => {
  const center = usePageController(() => new RechargeCenterController());
  const { packages, selected } = center;
  useReturn(() => center.refresh());

  return (
    <main className={styles.page}>
      <TitleBar title="充值中心">
        <button type="button" onClick={() => void RecordsSheet.show("points")}>
          积分明细
        </button>
      </TitleBar>
      <div className={styles.scroller}>
        <section className={styles.balance}>
          <h2>澜朵积分</h2>
          <strong>
            <CountingFigure value={ownBalance.points} />
          </strong>
          <img src={pile} alt="" width={150} height={120} />
        </section>
        <section className={styles.recharge}>
          <h2>请选择充值额度</h2>
          <PackageOptions center={center} />
          <Notes />
        </section>
      </div>
      <footer className={styles.bar}>
        <GradientButton
          data-idle={!selected}
          disabled={!packages.value?.length}
          onClick={() => void center.pay()}
        >
          立即充值{selected && ` ¥${formatPrice(selected.price)}`}
        </GradientButton>
      </footer>
    </main>
  );
});

const Notes = () => (
  <div className={styles.notes}>
    <h3>充值须知</h3>
    <p>
      1、具体适用范围以
      <RulesLink to="/recharge/agreement">《澜朵充值协议》</RulesLink>
      为准
    </p>
    <p>
      2、充值即视为阅读并同意
      <RulesLink to="/recharge/agreement">《澜朵充值协议》</RulesLink>
    </p>
    <p>
      3、积分的种类、获得和使用请见
      <RulesLink to="/about/points_rules">《积分规则》</RulesLink>
    </p>
  </div>
);

const RulesLink = ({ to, children }: { to: string; children: string }) => (
  <button type="button" className={styles.link} onClick={() => void pages.open(to)}>
    {children}
  </button>
);
