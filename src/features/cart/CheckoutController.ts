/*
 * Drives one checkout page from the tap on the pay button until the page may close. `pay` creates
 * a `Checkout`, and `settle` places the orders, takes the payment and then shows the result sheet
 * again and again until the person makes a final choice. While `checkout` is set, the page counts
 * as busy and keeps showing the lines it started with. A shared scope tells when the page has
 * gone.
 */
import { makeAutoObservable, observableRef } from "mobx";
import type { PayMethod } from "../../api/orders";
import { session } from "../../api/Session";
import { Scope } from "../../kernel/Scope";
import { type CartItem, cart, priceOf, sumOf } from "../../saved/CartController";
import { RechargePaymentSession } from "../../services/payment/RechargePaymentSession";
import { decideByTap } from "../../ui/decide";
import { UrlOpen } from "../../ui/UrlOpen";
import { Checkout } from "./Checkout";
import { CheckoutResult } from "./CheckoutResult";

export class CheckoutController {
  /**
   * Handed to each `Checkout`, and checked by `settle` after waiting, so that nothing more is
   * shown once it has ended.
   */
  readonly scope = new Scope();
  method: PayMethod = "alipay";
  private checkout: Checkout | undefined = undefined;

  constructor() {
    // `observableRef` tracks only the replacing of the checkout, which makes its own fields
    // observable. The type argument is needed to name a private field.
    makeAutoObservable<this, "checkout">(this, { checkout: observableRef });
  }

  get isProcessing(): boolean {
    return this.checkout !== undefined;
  }

  /** The items on the page. During the checkout, they stay there even once they have left the cart. */
  get lines(): readonly CartItem[] {
    return this.checkout?.lines ?? cart.cartItems;
  }

  selectMethod(method: PayMethod): void {
    this.method = method;
  }

  /** Returns whether the page can close. */
  async pay(): Promise<boolean> {
    // A second tap during a checkout must not order the items twice.
    if (this.isProcessing || !session.requireLogin()) return false;
    let isFinished = false;
    // Comes before the first `await`, still within the tap, as browsers tend to block tabs opened
    // later. Free items need no payment page.
    if (sumOf(this.lines.map(priceOf)) > 0) UrlOpen.holdTab();
    this.checkout = new Checkout(this.lines, this.method, this.scope);
    try {
      isFinished = await this.settle(this.checkout);
    } finally {
      UrlOpen.releaseTab();
      // After a success `checkout` stays set, so the closing page keeps its lines and its button
      // stays busy.
      if (!isFinished) this.end();
    }
    return isFinished;
  }

  private async settle(checkout: Checkout): Promise<boolean> {
    const buyer = session.currentUser?.id;
    // Guards against going on for someone else: the page may have closed or another person signed
    // in during a wait.
    const isThere = () => !this.scope.ended && session.currentUser?.id === buyer;
    await checkout.buy();
    let isGivenUp = false;
    if (checkout.due.length > 0 && isThere()) isGivenUp = await this.takePayment(checkout);
    else UrlOpen.releaseTab();
    // "pay" and "ask" lead back to the sheet with the new state. A cancelled payment ends the loop
    // and returns to the page without a sheet.
    while (isThere() && !isGivenUp) {
      const choice = await CheckoutResult.show(checkout);
      if (choice === "pay") isGivenUp = await this.takePayment(checkout);
      else if (choice === "ask") await checkout.checkOrders();
      else if (!isThere()) return false;
      else {
        // Only "done" empties the cart. "retry" leaves the remaining items there for another
        // attempt.
        const once = choice === "done" ? decideByTap() : undefined;
        if (once) await cart.clearCart(once);
        // After "retry" the page stays open, unless there is nothing left in the cart to retry.
        return choice === "later" || cart.itemCount === 0;
      }
    }
    return false;
  }

  /** Returns whether the person has cancelled the payment, as its dialog has told them. */
  private async takePayment(checkout: Checkout): Promise<boolean> {
    await RechargePaymentSession.show(checkout.purchase, this.method);
    await checkout.checkOrders();
    return checkout.isCancelled;
  }

  private end(): void {
    this.checkout = undefined;
  }
}
