/*
 * Shows the notice for a cart without items and offers a way to the goods: the button either swaps
 * the cart's page for the market or closes the cart.
 */
import { usePage } from "../../kernel/PageContext";
import type { PageEntry } from "../../kernel/PageEntry";
import { pages } from "../../kernel/PageStack";
import { Icon } from "../../ui/Icon";
import styles from "./EmptyCart.module.css";

const HOMES = ["/", "/home"];

export function EmptyCart() {
  const page = usePage();
  return (
    <div className={styles.place}>
      <span className={styles.sign}>
        <Icon name="cart" size={52} />
      </span>
      <h2>购物车是空的</h2>
      <p>去市场看看有什么好东西吧</p>
      <small>下拉可刷新购物车</small>
      <button type="button" onClick={() => goShopping(page)}>
        去购物
      </button>
    </div>
  );
}

function goShopping(cartPage: PageEntry): void {
  // A missing previous route counts as "/", so "/market" replaces the cart there and after
  // "/home"; after another route the cart is just removed.
  if (HOMES.includes(pages.previousRoute ?? "/")) pages.replace(cartPage, "/market");
  else pages.remove(cartPage);
}
