import type { PayMethod } from "../../api/orders";
import type { Bill } from "./Payment";

/** Something to buy, as the payment sheet shows it. */
export interface Purchase {
  readonly title: string;
  /** In yuan. */
  readonly price: number;
  readonly methods: readonly PayMethod[];
  /** What has come about once it is paid; missing where the page that sells it tells that itself. */
  readonly gain?: string;
  /** The same key again gives the same order. Nothing, if the person has it already and owes nothing. */
  readonly order: (method: PayMethod, once: string) => Promise<Bill | undefined>;
}
