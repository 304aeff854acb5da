import type { Director } from "./Director";
import type { ProductionController } from "./ProductionController";

/** What each tab of the production page works with. */
export interface TabProps {
  readonly controller: ProductionController;
  readonly director: Director;
}
