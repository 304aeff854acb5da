import { makeAutoObservable } from "mobx";
import type { PayMethod } from "../../api/orders";
import { session } from "../../api/Session";
import { OneAtATime } from "../../kernel/OneAtATime";
import { Scope } from "../../kernel/Scope";
import { cart } from "../../saved/CartController";
import { RechargePaymentSession } from "../../services/payment/RechargePaymentSession";
import { Checkout } from "./Checkout";
import { CheckoutResult } from "./CheckoutResult";

/** How the person wants to pay for the cart, and the way through it. */
export class CheckoutController {
  readonly scope = new Scope();
  method: PayMethod = "alipay";
  readonly #paying = new OneAtATime();

  constructor() {
    makeAutoObservable(this);
  }

  get isProcessing(): boolean {
    return this.#paying.isBusy;
  }

  selectMethod(method: PayMethod): void {
    this.method = method;
  }

  /** Answers whether the person has finished here. What isn't bought stays in the cart. */
  async pay(): Promise<boolean> {
    if (!session.requireLogin()) return false;
    const isFinished = await this.#paying.run(() =>
      this.settle(new Checkout(cart.cartItems, this.method, this.scope)),
    );
    return isFinished ?? false;
  }

  /** Whoever leaves the page meanwhile finds in the cart what is left. */
  private async settle(checkout: Checkout): Promise<boolean> {
    await checkout.buy();
    if (checkout.due.length > 0 && !this.scope.ended) await this.takePayment(checkout);
    while (!this.scope.ended) {
      const choice = await CheckoutResult.show(checkout);
      if (choice !== "pay") return choice === "done" || cart.itemCount === 0;
      await this.takePayment(checkout);
    }
    return false;
  }

  private async takePayment(checkout: Checkout): Promise<void> {
    await RechargePaymentSession.show(checkout.purchase, this.method);
    await checkout.learnEnds();
  }
}
