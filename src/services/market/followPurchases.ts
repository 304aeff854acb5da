import { reaction } from "mobx";
import { session } from "../../api/Session";
import type { Scope } from "../../kernel/Scope";
import { cart } from "../../saved/CartController";

interface Events {
  /** Somebody else is here, who has bought other things. */
  personChanged: () => void;
  /** Something has left the cart, and may be theirs now, perhaps by a payment that took its time. */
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
