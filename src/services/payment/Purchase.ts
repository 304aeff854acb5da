import type { PayMethod } from "../../api/orders";
import type { Bill } from "./Payment";

export interface Purchase {
  readonly title: string;
  /** In yuan. */
  readonly price: number;
  readonly methods: readonly PayMethod[];
  /** Shown after the payment. If missing, the dialog closes instead. */
  readonly gain?: string;
  /** How long `gain` shows, in milliseconds. If missing, until the person closes the dialog. */
  readonly gainMs?: number;
  /** Gives the order to pay, and places it if need be. Returns undefined if nothing is left to pay. */
  readonly order: (method: PayMethod, once: string) => Promise<Bill | undefined>;
}
