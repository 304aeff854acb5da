/*
 * Shows the cart, lets the person remove items and leads to the checkout. The list is read from
 * the shared `cart` store, so a change there redraws the page without any local copy. `renewCart`
 * runs when the page appears, when the person changes, on return to the page and on a pull.
 * `openCheckout` makes sure of a login first and closes the cart page if the checkout has left the
 * cart empty.
 */
import { observer } from "mobx-react-lite";
import { useEffect, useRef, useState } from "react";
import { session } from "../../api/Session";
import type { PageEntry } from "../../kernel/PageEntry";
import { pages } from "../../kernel/PageStack";
import { usePage, useReturn } from "../../kernel/PageContext";
import { type CartItem, cart } from "../../saved/CartController";
import { orderTracker } from "../../services/payment/orderTracker";
import { decide } from "../../ui/decide";
import { DefaultGradientBackground } from "../../ui/DefaultGradientBackground";
import { listNames } from "../../ui/format/listNames";
import { Icon } from "../../ui/Icon";
import { PullSpace } from "../../ui/PullSpace";
import { PullToRefresh } from "../../ui/PullToRefresh";
import { Tag } from "../../ui/Tag";
import { TitleBar } from "../../ui/TitleBar";
import { CartBar } from "./CartBar";
import { CartLine } from "./CartLine";
import { CheckoutPage } from "./CheckoutPage";
import styles from "./CartPage.module.css";
import { EmptyCart } from "./EmptyCart";
import { renewCart } from "./renewCart";

export const CartPage = observer(() => {
  const page = usePage();
  const scroller = useRef<HTMLDivElement>(null);
  // The initializer runs once, so one `PullToRefresh` keeps its state across renders.
  const [pull] = useState(() => new PullToRefresh(refresh));
  // The function that `onPersonChange` returns is handed to React as the cleanup.
  useEffect(() => {
    void renewCart();
    return session.onPersonChange(() => void renewCart());
  }, []);
  useReturn(() => void renewCart());
  const { cartItems } = cart;
  const isEmpty = cartItems.length === 0;

  return (
    <DefaultGradientBackground>
      <TitleBar title="购物车">
        {!isEmpty && (
          <button type="button" className={styles.clear} onClick={() => void clear()}>
            清空
          </button>
        )}
      </TitleBar>
      <div ref={scroller} className={styles.scroller}>
        <PullSpace pull={pull} scroller={scroller}>
          {isEmpty ? (
            <EmptyCart />
          ) : (
            <ul className={styles.lines}>
              {cartItems.map((item) => (
                <CartCard key={item.type + item.id} item={item} />
              ))}
            </ul>
          )}
        </PullSpace>
      </div>
      {!isEmpty && (
        <CartBar items={cartItems} label="立即结算" onTap={() => void openCheckout(page)} />
      )}
    </DefaultGradientBackground>
  );
});

const CartCard = observer(({ item }: { item: CartItem }) => (
  <CartLine
    item={item}
    note={orderTracker.isOrdered(item) ? <Tag color="#a85b00">待支付</Tag> : item.description}
  >
    <button
      type="button"
      className={styles.remove}
      aria-label={`移除${item.name}`}
      onClick={() => void cart.removeFromCart(item.id, item.type)}
    >
      <Icon name="delete" size={20} />
    </button>
  </CartLine>
));

/**
 * `cartPage` is the entry to close afterwards. It has to be passed in, since a login can replace
 * the cart page by a new one.
 */
async function openCheckout(cartPage: PageEntry): Promise<void> {
  if (!session.isAuthenticated) {
    if (!(await session.login())) return;
    // The login may have closed all pages, also the cart.
    if (pages.currentRoute !== "/cart") void pages.open("/cart");
    // Starts over with the cart page that is on top now, because the former entry may be gone.
    return openCheckout(pages.top!);
  }
  await pages.openPage(<CheckoutPage />);
  // An empty cart leaves nothing to come back to. If the person is signed out by then, the page
  // stays, as an empty cart no longer tells that everything was bought.
  if (session.isAuthenticated && cart.itemCount === 0) pages.remove(cartPage);
}

/** Also asks about open orders, so that items that have been paid for leave the cart. */
async function refresh(): Promise<void> {
  await Promise.all([orderTracker.checkAll(), renewCart()]);
}

async function clear(): Promise<void> {
  // The dialog counts and lists the names as they are at the tap.
  const names = cart.cartItems.map(({ name }) => name);
  const once = await decide({
    title: "清空购物车",
    text: `确定要移除 ${names.length} 件商品吗？\n${listNames(names)}\n此操作不可撤销。`,
    confirmLabel: "确定",
  });
  // `once` is the person's consent, which `clearCart` takes as its argument. Without it nothing is
  // removed.
  if (once) await cart.clearCart(once);
}
