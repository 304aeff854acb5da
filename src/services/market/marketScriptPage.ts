import { segment } from "../../api/request";
import type { ScriptMarketItem } from "../../api/scriptMarket";
import { Destination } from "../../kernel/Destination";

export interface MarketScriptVisit {
  readonly scriptId: string;
  /** What the opener knows of it, which shows until the rest has come. */
  readonly known?: ScriptMarketItem;
}

/** A script on offer. The page gives back the script's id when its author has taken it off the market. */
export const marketScriptPage = new Destination<MarketScriptVisit>(
  ({ scriptId }) => `/market/${segment(scriptId)}`,
);
