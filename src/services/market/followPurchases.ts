import { reaction } from "mobx";
import { session } from "../../api/Session";
import type { Scope } from "../../kernel/Scope";
import { cart } from "../../saved/CartController";

interface Events {
  /** Another person has signed in, who owns other things. */
  personChanged: () => void;
  /**
   * An item has left the cart. The person may have bought it, perhaps with a payment that was confirmed late.
   */
  cartShrunk: () => void;
}

export function followPurchases(scope: Scope, { personChanged, cartShrunk }: Events): void {
  scope.add(session.onPersonChange(personChanged));
  scope.add(
    reaction(
      () => cart.itemCount,
      (count, before) => count < before && cartShrunk(),
    ),
  );
}
