/*
 * Shows the button that opens the cart, with a badge that follows `cart.itemCount`. An empty cart
 * has no badge. From 100 items on the badge says "99+", while the label for screen readers keeps
 * the exact number.
 */
import { observer } from "mobx-react-lite";
import { pages } from "../../kernel/PageStack";
import { cart } from "../../saved/CartController";
import { Icon } from "../../ui/Icon";
import styles from "./CartButton.module.css";

export const CartButton = observer(() => {
  const { itemCount } = cart;
  return (
    <button
      type="button"
      className={styles.button}
      aria-label={itemCount > 0 ? `购物车，${itemCount}件商品` : "购物车"}
      onClick={() => void pages.open("/cart")}
    >
      <Icon name="cart" />
      {itemCount > 0 && (
        // The key restarts the badge's animation whenever the number changes.
        <span key={itemCount} className={styles.count} aria-hidden>
          {itemCount < 100 ? itemCount : "99+"}
        </span>
      )}
    </button>
  );
});
