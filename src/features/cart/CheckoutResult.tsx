/*
 * Shows how a checkout went and returns what the person wants to do next. `resultOf` picks the
 * title, the icon and the buttons, `groupsOf` sorts the outcomes by state, and `summaryOf` counts
 * them. All of it is derived from the `Checkout` on each render, so the sheet follows its changes
 * while open. A button removes the sheet with its choice, on which `CheckoutController` acts.
 */
import { observer } from "mobx-react-lite";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import type { Outcome } from "../../services/market/buyWares";
import type { PaymentState } from "../../services/payment/Payment";
import { PaymentIcon } from "../../services/payment/PaymentIcon";
import { BottomSheet } from "../../ui/BottomSheet";
import { GradientButton } from "../../ui/GradientButton";
import { Tag } from "../../ui/Tag";
import type { Checkout, LineState } from "./Checkout";
import styles from "./CheckoutResult.module.css";

/**
 * "pay": pay for the rest now. "later": leave the rest for later. "ask": ask the server again about the
 * payment. "retry": go back to the checkout. "done": empty the cart and close the checkout.
 */
type Choice = "pay" | "later" | "ask" | "retry" | "done";

interface Result {
  mark: PaymentState;
  title: string;
  /** The last button is the highlighted one. */
  buttons: readonly (readonly [label: string, choice: Choice])[];
}

const GREEN = "#1c7a45";
const ORANGE = "#a85b00";
const RED = "#ba1a1a";
const GREY = "var(--text-quiet)";

/**
 * The `Record` type demands a tag for each `LineState`, so a new state doesn't compile until it
 * has one.
 */
const TAGS: Record<LineState, { text: string; color: string }> = {
  paid: { text: "已支付", color: GREEN },
  completed: { text: "已完成", color: GREEN },
  owned: { text: "已拥有", color: ORANGE },
  pending: { text: "待支付", color: ORANGE },
  cancelled: { text: "已取消", color: GREY },
  refused: { text: "购买失败", color: RED },
  unclear: { text: "待确认", color: ORANGE },
};

export const CheckoutResult = {
  show: (checkout: Checkout) => pages.openOverlay<Choice>(<Sheet checkout={checkout} />),
};

/**
 * The sheet can't be dismissed, so that the person answers with one of the buttons.
 */
const Sheet = observer(({ checkout }: { checkout: Checkout }) => {
  const page = usePage();
  // The title is also the key of the header, so a new title builds the header anew.
  const { mark, title, buttons } = resultOf(checkout);
  // With a single group its heading is left out, as the title and the summary already say enough.
  const groups = groupsOf(checkout);

  return (
    <BottomSheet label={title} dismissible={false}>
      <div className={styles.sheet}>
        <header key={title} role="status">
          <PaymentIcon state={mark} />
          <h1>{title}</h1>
          <p>{summaryOf(checkout)}</p>
        </header>
        <section className={styles.lines} aria-label="购买详情">
          {groups.map(([name, outcomes]) => (
            <div key={name}>
              {groups.length > 1 && (
                <h2>
                  {name} ({outcomes.length})
                </h2>
              )}
              <ul>
                {outcomes.map((outcome) => (
                  <Line
                    key={outcome.ware.type + outcome.ware.id}
                    outcome={outcome}
                    state={checkout.stateOf(outcome)}
                  />
                ))}
              </ul>
            </div>
          ))}
        </section>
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

const Line = ({ outcome, state }: { outcome: Outcome; state: LineState }) => {
  const { text, color } = TAGS[state];
  // Some outcomes bring their own word for the tag. It replaces the usual text and turns the tag
  // grey, whatever the state.
  const word = "word" in outcome && outcome.word;
  return (
    <li>
      <span className={styles.name}>
        {outcome.ware.name}
        {"reason" in outcome && <small>{outcome.reason}</small>}
      </span>
      <Tag color={word ? GREY : color}>{word || text}</Tag>
    </li>
  );
};

/**
 * The order of the cases matters, since several can be true at once. One paid and one unclear
 * item, for example, count as partly bought, because that case comes before the unclear one.
 */
function resultOf(checkout: Checkout): Result {
  const { bought, due, failed } = checkout;
  // Neither due nor failed means that each item was bought now or already owned.
  if (due.length + failed.length === 0)
    return {
      mark: "paid",
      title: checkout.wasOwned ? "已经拥有" : "购买成功",
      buttons: [["确定", "done"]],
    };
  const buttons = buttonsFor(checkout);
  // True only if all orders were cancelled. One paid item among them leads to the next case.
  if (checkout.isCancelled) return { mark: "cancelled", title: "支付已取消", buttons };
  if (bought.length > 0) return { mark: "closed", title: "部分购买成功", buttons };
  if (linesOf(checkout, "unclear").length > 0)
    return { mark: "closed", title: "结果待确认", buttons };
  if (due.length > 0) return { mark: "closed", title: "等待支付", buttons };
  return { mark: "failed", title: "购买失败", buttons };
}

/**
 * The last button is highlighted, so each list ends with the step that fits best.
 */
function buttonsFor(checkout: Checkout): Result["buttons"] {
  const { bought, due, isUnanswered } = checkout;
  // These orders may have been paid already, so the sheet offers to ask again rather than to pay.
  if (due.length > 0 && isUnanswered)
    return [
      ["稍后查看", "later"],
      ["重新查询", "ask"],
    ];
  if (due.length > 0)
    return [
      ["稍后支付", "later"],
      ["去支付", "pay"],
    ];
  // Nothing was bought and nothing can be paid, so going back is all that is left.
  if (bought.length === 0) return [["返回重试", "retry"]];
  // "done" is not offered here, because it would empty the cart, including items whose purchase is
  // still uncertain.
  if (linesOf(checkout, "unclear").length > 0)
    return [
      ["返回重试", "retry"],
      ["稍后查看", "later"],
    ];
  // The rest has failed for certain. The person either keeps those items in the cart or clears
  // them away with "done".
  return [
    ["保留失败商品", "retry"],
    ["确定", "done"],
  ];
}

function summaryOf(checkout: Checkout): string {
  const { bought, due, failed, wasOwned } = checkout;
  if (wasOwned) return "无需再次支付";
  if (due.length + failed.length === 0) return `成功购买 ${bought.length} 件商品`;
  // For one item each completed, pending, refused and unclear, this gives "成功 1 件，待支付 1 件，失败 1
  // 件，待确认 1 件".
  return groupsOf(checkout)
    .map(([name, { length }]) => `${name} ${length} 件`)
    .join("，");
}

/**
 * Puts each outcome into exactly one group: "成功" covers paid, completed and owned, and the other
 * four states have a group each. The groups keep the order written here, and empty ones are
 * dropped.
 */
function groupsOf(checkout: Checkout) {
  return Object.entries({
    成功: checkout.bought,
    待支付: linesOf(checkout, "pending"),
    失败: linesOf(checkout, "refused"),
    已取消: linesOf(checkout, "cancelled"),
    待确认: linesOf(checkout, "unclear"),
  }).filter(([, { length }]) => length > 0);
}

/**
 * Goes by `stateOf`, unlike `due` and `failed`. After an unanswered check, an order that is still
 * in `due` is therefore listed as "unclear" and not as "pending".
 */
const linesOf = (checkout: Checkout, state: LineState) =>
  checkout.outcomes.filter((outcome) => checkout.stateOf(outcome) === state);
