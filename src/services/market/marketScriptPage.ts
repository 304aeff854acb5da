import { segment } from "../../api/request";
import type { ScriptMarketItem } from "../../api/scriptMarket";
import { Destination } from "../../kernel/Destination";

export interface MarketScriptVisit {
  readonly scriptId: string;
  /** The script's record from the list, shown until the whole script has loaded. */
  readonly known?: ScriptMarketItem;
}

/** The page of a script on offer. It resolves with the script's id if its author has withdrawn the offer. */
export const marketScriptPage = new Destination<MarketScriptVisit>(
  ({ scriptId }) => `/market/${segment(scriptId)}`,
);
