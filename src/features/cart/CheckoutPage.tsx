/*
 * Shows the order before payment: the items, the payment methods, the sum and the button. All
 * state lives in `CheckoutController`, which belongs to this page; the components only read it and
 * pass taps on. The page closes itself in two cases, when `pay` reports that the checkout is
 * finished and when a signed-in person has no lines left. Without a login, a request to log in
 * takes its place.
 */
import { observer } from "mobx-react-lite";
import { useEffect } from "react";
import type { PayMethod } from "../../api/orders";
import { session } from "../../api/Session";
import { useEachVisit, usePage, usePageController } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { priceOf, sumOf } from "../../saved/CartController";
import { payMethods } from "../../services/payment/payMethods";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { priceText } from "../../ui/format/priceText";
import { Icon } from "../../ui/Icon";
import { LoginFirstPage } from "../../ui/LoginFirstPage";
import { TitleBar } from "../../ui/TitleBar";
import { CartBar } from "./CartBar";
import { CartLine } from "./CartLine";
import { CheckoutController } from "./CheckoutController";
import { renewCart } from "./renewCart";
import { useOwnPage } from "../../ui/useOwnPage";
import styles from "./CheckoutPage.module.css";

/**
 * Fixes the order of the methods on the page. Icons and titles come from `payMethods`, and only
 * the line below the title is set here.
 */
const METHODS: readonly (readonly [PayMethod, string])[] = [
  ["alipay", "使用支付宝安全支付"],
  ["wechat", "使用微信安全支付"],
  ["unionpay", "使用银联卡支付"],
  ["apple_pay", "使用Apple Pay快速支付"],
];

export const CheckoutPage = observer(() => {
  const page = usePage();
  const checkout = usePageController(() => new CheckoutController());
  const { lines } = checkout;
  const total = sumOf(lines.map(priceOf));
  // With a total of 0 there is nothing to pay, so the methods are hidden and the button offers the
  // items for free.
  const isFree = total === 0;
  useOwnPage();
  useEachVisit(() => void renewCart());
  // The cart may become empty while this page is open.
  const isEmpty = session.isAuthenticated && lines.length === 0;
  // Removing the page is a side effect and so has to wait until after the render. During a
  // checkout `lines` doesn't shrink, so bought items that leave the cart don't close the page
  // under the result sheet.
  useEffect(() => {
    if (isEmpty) pages.remove(page);
  }, [isEmpty, page]);

  async function pay() {
    // On `false` the page stays open, for instance after a cancelled payment, and the person can
    // try again.
    if (await checkout.pay()) pages.remove(page);
  }

  // Has to come after all hooks, because React needs the same hooks in each render, signed in or
  // not.
  if (!session.isAuthenticated) return <LoginFirstPage title="确认订单" text="登录后结算" />;
  return (
    <DefaultGradientBackground>
      <TitleBar title="确认订单" />
      <div className={styles.scroller}>
        <section>
          <h2>订单商品</h2>
          <ul className={styles.lines}>
            {lines.map((item) => (
              <CartLine key={item.type + item.id} item={item} />
            ))}
          </ul>
        </section>
        {!isFree && <Methods checkout={checkout} />}
        <section>
          <h2>订单金额</h2>
          <Amounts total={priceText(total)} />
        </section>
      </div>
      <CartBar
        items={lines}
        label={isFree ? "免费领取" : "立即支付"}
        busy={checkout.isProcessing}
        onTap={() => void pay()}
      />
    </DefaultGradientBackground>
  );
});

/**
 * An observer of its own, so that choosing a method redraws this section and not the whole page.
 */
const Methods = observer(({ checkout }: { checkout: CheckoutController }) => (
  <section>
    <h2 id="methods">支付方式</h2>
    <div className={styles.methods} role="radiogroup" aria-labelledby="methods">
      {METHODS.map(([method, text]) => (
        <button
          key={method}
          type="button"
          role="radio"
          aria-checked={method === checkout.method}
          onClick={() => checkout.selectMethod(method)}
        >
          <img src={payMethods[method].icon} alt="" width={32} height={32} />
          <span>
            <strong>{payMethods[method].title}</strong>
            <small>{text}</small>
          </span>
          {method === checkout.method && <Icon name="checkCircle" size={22} />}
        </button>
      ))}
    </div>
  </section>
));

/**
 * Shows the same total twice, as the price of the goods and as the sum to pay, since the discount
 * between them is a fixed zero.
 */
const Amounts = ({ total }: { total: string }) => (
  <dl className={styles.amounts}>
    <dt>商品金额</dt>
    <dd>{total}</dd>
    <dt>优惠金额</dt>
    <dd data-saved>-¥0</dd>
    <dt>实付金额</dt>
    <dd>{total}</dd>
  </dl>
);
