/*
 * Draws the footer with the number of items, their total price and one button. The total is
 * derived from `items` on each render, and an empty list disables the button.
 */
import { type CartItem, priceOf, sumOf } from "../../saved/CartController";
import { priceText } from "../../ui/format/priceText";
import { GradientButton } from "../../ui/GradientButton";
import styles from "./CartBar.module.css";

interface Props {
  items: readonly CartItem[];
  label: string;
  busy?: boolean;
  onTap: () => void;
}

export const CartBar = ({ items, label, busy = false, onTap }: Props) => (
  <footer className={styles.bar}>
    <p>
      共 {items.length} 件商品
      <strong>{priceText(sumOf(items.map(priceOf)))}</strong>
    </p>
    <GradientButton busy={busy} busyLabel="处理中..." disabled={items.length === 0} onClick={onTap}>
      {label}
    </GradientButton>
  </footer>
);
