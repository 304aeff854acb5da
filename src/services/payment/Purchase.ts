import type { PayMethod } from "../../api/orders";
import type { Bill } from "./Payment";

/** Something to buy, as the payment sheet shows it. */
export interface Purchase {
  readonly title: string;
  /** The price in yuan. */
  readonly price: number;
  readonly methods: readonly PayMethod[];
  /** What the buyer has got, shown after the payment. Missing if the page that sells it tells this itself. */
  readonly gain?: string;
  /**
   * Places the order. The same key gives the same order. Returns undefined if the person already owns the
   * goods.
   */
  readonly order: (method: PayMethod, once: string) => Promise<Bill | undefined>;
}
