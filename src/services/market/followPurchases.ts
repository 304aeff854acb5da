/*
 * Calls back when the signed-in person changes or the cart shrinks, for as long as the scope
 * lasts.
 */
import { reaction } from "mobx";
import { session } from "../../api/Session";
import type { Scope } from "../../kernel/Scope";
import { cart } from "../../saved/CartController";

interface Events {
  personChanged: () => void;
  /** Perhaps because an item was bought. */
  cartShrunk: () => void;
}

/**
 * A count that goes from 3 to 2 calls `cartShrunk`, one from 2 to 3 doesn't, and nor does the
 * count at the start.
 */
export function followPurchases(scope: Scope, { personChanged, cartShrunk }: Events): void {
  scope.add(session.onPersonChange(personChanged));
  scope.add(
    reaction(
      () => cart.itemCount,
      (count, before) => count < before && cartShrunk(),
    ),
  );
}
