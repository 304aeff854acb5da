import { observer } from "mobx-react-lite";
import { cart } from "../../saved/CartController";
import { priceText } from "../../ui/format/priceText";
import { GradientButton } from "../../ui/GradientButton";
import styles from "./CartBar.module.css";

interface Props {
  label: string;
  busy?: boolean;
  onTap: () => void;
}

/** What the cart comes to, and the next step. */
export const CartBar = observer(({ label, busy = false, onTap }: Props) => (
  <footer className={styles.bar}>
    <p>
      共 {cart.itemCount} 件商品
      <strong>{priceText(cart.totalAmount)}</strong>
    </p>
    <GradientButton busy={busy} disabled={cart.itemCount === 0} onClick={onTap}>
      {label}
    </GradientButton>
  </footer>
));
