/*
 * Lets the person choose one of the ways to pay that a purchase allows, in a sheet laid over the
 * current page. A tap on a method removes the sheet's page with that method as its result. `pay`
 * waits for this result before it opens the payment session.
 */
import type { PayMethod } from "../../api/orders";
import { usePage } from "../../kernel/PageContext";
import { pages } from "../../kernel/PageStack";
import { BottomSheet } from "../../ui/BottomSheet";
import { Icon } from "../../ui/Icon";
import { SheetHeader } from "../../ui/SheetHeader";
import { payMethods } from "./payMethods";
import type { Purchase } from "./Purchase";
import styles from "./RechargePaymentDialog.module.css";

export const RechargePaymentDialog = {
  // If the sheet closes without a choice, the result is missing and `pay` stops there, before any
  // order is created.
  show: (purchase: Purchase) => pages.openOverlay<PayMethod>(<Sheet purchase={purchase} />),
};

function Sheet({ purchase }: { purchase: Purchase }) {
  const page = usePage();
  const { title, price, methods } = purchase;

  return (
    <BottomSheet label="选择支付方式">
      <div className={styles.sheet}>
        <SheetHeader title={title} />
        <p className={styles.price}>
          <small>¥</small>
          {price}
        </p>
        <h2>选择支付方式</h2>
        {methods.map((method) => (
          <button
            key={method}
            type="button"
            className={styles.method}
            onClick={() => pages.remove(page, method)}
          >
            <img src={payMethods[method].icon} alt="" width={32} height={32} />
            {payMethods[method].title}
            <Icon name="chevronRight" size={18} />
          </button>
        ))}
      </div>
    </BottomSheet>
  );
}
