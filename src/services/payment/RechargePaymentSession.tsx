/*
 * Leads one payment from the creation of the order to its result, in a dialog that can't be
 * dismissed by the usual means. A `Payment` holds the state, and the dialog derives its icon,
 * words and buttons from it. The dialog ends with a `SessionEnd`, or with nothing if the app knows
 * of no payment, and `pay` decides what follows. A browser tab is held from the tap until the
 * order exists, so `show` must be called directly from a tap's handling.
 */
import { observer } from "mobx-react-lite";
import { type ReactNode, useEffect } from "react";
import type { PayMethod } from "../../api/orders";
import { usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { haptics } from "../../platform/haptics";
import { Dialog } from "../../ui/Dialog";
import { priceText } from "../../ui/format/priceText";
import { GradientButton } from "../../ui/GradientButton";
import { UrlOpen } from "../../ui/UrlOpen";
import { Payment, type PaymentState } from "./Payment";
import { PaymentIcon } from "./PaymentIcon";
import type { Purchase } from "./Purchase";
import styles from "./RechargePaymentSession.module.css";

/**
 * "otherWay" makes `pay` start again with the choice of a method. The other two are passed on to
 * its caller.
 */
type SessionEnd = "paid" | "overdue" | "otherWay";

interface Props {
  purchase: Purchase;
  method: PayMethod;
}

export const RechargePaymentSession = {
  /** Safari opens a new tab only right after a tap. */
  show(purchase: Purchase, method: PayMethod) {
    // Comes before the dialog opens, because creating the order takes a request, after which the
    // tap would no longer count.
    UrlOpen.holdTab();
    return pages.openOverlay<SessionEnd>(<Session purchase={purchase} method={method} />);
  },
};

const Session = observer(({ purchase, method }: Props) => {
  const page = usePage();
  const payment = usePageController(
    () => new Payment(purchase.price, (once) => purchase.order(method, once)),
  );
  const { state } = payment;

  // An overdue payment closes the dialog at once, and so does a paid one without a `gain` to show.
  // With `gain` and `gainMs` the good news stays for that time. With `gain` alone, as for a
  // package of points, it stays until the button is tapped.
  useEffect(() => {
    const { gain, gainMs } = purchase;
    if (state === "overdue" || (state === "paid" && !gain)) pages.remove(page, state);
    else if (state === "paid" && gainMs) page.scope.after(gainMs, () => pages.remove(page, state));
  }, [state, page, purchase]);

  // Only the creation of an order needs the held tab, so each other state gives it back.
  useEffect(() => {
    if (state !== "ordering") UrlOpen.releaseTab();
  }, [state]);
  // Covers a dialog that goes away while the state is still "ordering", when the effect above has
  // not released the tab.
  useEffect(() => () => UrlOpen.releaseTab(), []);

  // A new attempt starts from a new tap, so it holds a tab again before anything asynchronous
  // begins.
  function retry() {
    UrlOpen.holdTab();
    void payment.retry();
  }

  // Without an argument the result is undefined, which `pay` returns as "no known payment".
  const close = (end?: SessionEnd) => pages.remove(page, end);
  const open = () => payment.open();
  const cancel = <Quiet onTap={() => close()}>取消</Quiet>;
  // After a cancelled or failed payment, giving up leads back to the choice of a method instead of
  // ending the purchase.
  const unpaid = (
    <>
      <Quiet onTap={() => close("otherWay")}>取消</Quiet>
      <GradientButton onClick={retry}>重新支付</GradientButton>
    </>
  );
  // The record type demands an entry for each state, so a new state can't be left without buttons.
  // "handedOver" closes without an end, since the app doesn't learn the result there. A refused
  // order offers no retry, only a way out.
  const buttons: Record<PaymentState, ReactNode> = {
    ordering: cancel,
    waiting: (
      <>
        {cancel}
        <Quiet onTap={open}>重新打开</Quiet>
      </>
    ),
    closed: (
      <>
        {cancel}
        <GradientButton onClick={open}>去支付</GradientButton>
      </>
    ),
    overdue: cancel,
    handedOver: (
      <>
        <Quiet onTap={open}>重新打开</Quiet>
        <GradientButton onClick={() => close()}>我知道了</GradientButton>
      </>
    ),
    paid: <GradientButton onClick={() => close("paid")}>我知道了</GradientButton>,
    cancelled: unpaid,
    failed: payment.isRefused ? (
      <GradientButton onClick={() => close()}>重新选择</GradientButton>
    ) : (
      unpaid
    ),
  };

  const { title, text } = wordsFor(payment, purchase);
  return (
    <Dialog label="支付" dismissible={false}>
      <div role="status">
        {/* The key restarts the fade-in for each new title. */}
        <div key={title} className={styles.card}>
          <PaymentIcon state={state} />
          <h1>{title}</h1>
          <p>{text}</p>
        </div>
      </div>
      <div className={styles.buttons} onClickCapture={haptics.light}>
        {buttons[state]}
      </div>
    </Dialog>
  );
});

function Quiet({ onTap, children }: { onTap: () => void; children: ReactNode }) {
  return (
    <button type="button" className={styles.quiet} onClick={onTap}>
      {children}
    </button>
  );
}

function wordsFor(payment: Payment, { gain, methods }: Purchase) {
  const { state, amount, hasNewPrice, hasOrder, failure } = payment;
  const yuan = priceText(amount);
  switch (state) {
    // The state can be "paid" without an order. Then the words say that the goods are already
    // owned, not that a payment succeeded.
    case "paid":
      return hasOrder
        ? { title: "支付成功", text: gain ?? "" }
        : { title: "已经拥有", text: "无需再次支付" };
    case "failed":
      return { title: "支付失败", text: failure ?? "订单未完成支付" };
    // A package of points has two methods, so its cancelled order reads "支付失败".
    case "cancelled":
      // The cart, which offers its ways to pay itself, tells cancelled orders from failed ones.
      return {
        title: methods.length > 1 ? "支付失败" : "支付已取消",
        text: "订单未完成支付",
      };
    case "closed":
      // A new price goes before the other words, so that the person sees the amount before opening
      // the payment page.
      return hasNewPrice
        ? { title: "价格已更新", text: `现在为 ${yuan}` }
        : {
            title: "支付页面未打开",
            text: hasOrder ? `待支付 ${yuan}` : "商品和金额以支付页面为准",
          };
    case "handedOver":
      return { title: "已打开支付页面", text: "商品、金额和结果以支付页面为准" };
    case "ordering":
      return { title: "正在查询支付结果", text: "正在创建订单" };
    case "waiting":
    case "overdue":
      return { title: "正在查询支付结果", text: `请在打开的页面中支付 ${yuan}` };
  }
}
