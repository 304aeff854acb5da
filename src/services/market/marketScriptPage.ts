import { segment } from "../../api/request";
import type { ScriptMarketItem } from "../../api/scriptMarket";
import { Destination } from "../../kernel/Destination";

export interface MarketScriptVisit {
  readonly scriptId: string;
  /** The script's record from the list, shown while the whole script loads. */
  readonly known?: ScriptMarketItem;
}

/** `open` resolves with the script's id if the person has taken it off the market on this page. */
export const marketScriptPage = new Destination<MarketScriptVisit>(
  ({ scriptId }) => `/market/${segment(scriptId)}`,
);
