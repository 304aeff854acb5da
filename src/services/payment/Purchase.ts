import type { PayMethod } from "../../api/orders";
import type { Bill } from "./Payment";

export interface Purchase {
  readonly title: string;
  /** In yuan. */
  readonly price: number;
  readonly methods: readonly PayMethod[];
  /**
   * What the buyer has got, shown after the payment. If missing, the dialog closes right after the payment.
   */
  readonly gain?: string;
  /**
   * Gives the order to pay, and places it if need be. A repeated call with the same key places no second one.
   * Returns undefined if nothing is left to pay.
   */
  readonly order: (method: PayMethod, once: string) => Promise<Bill | undefined>;
}
