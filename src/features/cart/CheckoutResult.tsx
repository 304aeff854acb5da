import { observer } from "mobx-react-lite";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { Outcome } from "../../services/market/buyWares";
import type { PaymentState } from "../../services/payment/Payment";
import { PaymentMark } from "../../services/payment/PaymentMark";
import { BottomSheet } from "../../ui/BottomSheet";
import { GradientButton } from "../../ui/GradientButton";
import { Tag } from "../../ui/Tag";
import { type Checkout, type LineState, stateOf } from "./Checkout";
import styles from "./CheckoutResult.module.css";

/** "pay": what is left to pay, now. "retry": back to the order. */
type Choice = "pay" | "retry" | "done";

interface Result {
  mark: PaymentState;
  title: string;
  /** The last one is the main one. */
  buttons: readonly (readonly [label: string, choice: Choice])[];
}

const GREEN = "#1c7a45";
const ORANGE = "#a85b00";
const RED = "#ba1a1a";

const TAGS: Record<LineState, { text: string; color: string }> = {
  paid: { text: "已支付", color: GREEN },
  completed: { text: "已完成", color: GREEN },
  owned: { text: "已拥有", color: ORANGE },
  pending: { text: "待支付", color: ORANGE },
  cancelled: { text: "已取消", color: RED },
  refused: { text: "购买失败", color: RED },
  unclear: { text: "待确认", color: ORANGE },
};

/** What came of a checkout, line by line. */
export const CheckoutResult = {
  show: (checkout: Checkout) => pages.openOverlay<Choice>(<Sheet checkout={checkout} />),
};

const Sheet = observer(({ checkout }: { checkout: Checkout }) => {
  const page = usePage();
  const { mark, title, buttons } = resultOf(checkout);

  return (
    <BottomSheet label={title}>
      <div className={styles.sheet}>
        <header key={title} role="status">
          <PaymentMark state={mark} />
          <h1>{title}</h1>
          <p>{summaryOf(checkout)}</p>
        </header>
        <ul className={styles.lines} aria-label="购买详情">
          {checkout.outcomes.map((outcome) => (
            <Line key={outcome.ware.type + outcome.ware.id} outcome={outcome} />
          ))}
        </ul>
        <div className={styles.buttons}>
          {buttons.map(([label, choice], index) =>
            index === buttons.length - 1 ? (
              <GradientButton key={label} onClick={() => pages.remove(page, choice)}>
                {label}
              </GradientButton>
            ) : (
              <button key={label} type="button" onClick={() => pages.remove(page, choice)}>
                {label}
              </button>
            ),
          )}
        </div>
      </div>
    </BottomSheet>
  );
});

const Line = observer(({ outcome }: { outcome: Outcome }) => {
  const { text, color } = TAGS[stateOf(outcome)];
  return (
    <li>
      <span className={styles.name}>
        {outcome.ware.name}
        {"reason" in outcome && <small>{outcome.reason}</small>}
      </span>
      <Tag color={color}>{text}</Tag>
    </li>
  );
});

function resultOf({ bought, due, failed }: Checkout): Result {
  if (due.length > 0)
    return {
      mark: "closed",
      title: bought.length > 0 ? "部分购买成功" : "等待支付",
      buttons: [
        ["稍后支付", "done"],
        ["去支付", "pay"],
      ],
    };
  if (failed.length === 0) return { mark: "paid", title: "购买成功", buttons: [["确定", "done"]] };
  if (bought.length === 0) {
    const isUnclear = failed.some(({ status }) => status === "unclear");
    return {
      mark: isUnclear ? "closed" : "failed",
      title: isUnclear ? "结果待确认" : "购买失败",
      buttons: [["返回重试", "retry"]],
    };
  }
  return {
    mark: "closed",
    title: "部分购买成功",
    buttons: [
      ["返回重试", "retry"],
      ["确定", "done"],
    ],
  };
}

function summaryOf({ bought, due, failed }: Checkout): string {
  if (due.length + failed.length === 0) return `成功购买 ${bought.length} 件商品`;
  const unclear = failed.filter(({ status }) => status === "unclear");
  const refused = failed.filter(({ status }) => status !== "unclear");
  const counts = { 成功: bought, 待支付: due, 失败: refused, 待确认: unclear };
  return Object.entries(counts)
    .filter(([, outcomes]) => outcomes.length > 0)
    .map(([name, outcomes]) => `${name} ${outcomes.length} 件`)
    .join("，");
}
