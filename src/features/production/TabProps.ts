import type { Director } from "./Director";
import type { ProductionController } from "./ProductionController";

/** The props of each tab on the production page. */
export interface TabProps {
  readonly controller: ProductionController;
  readonly director: Director;
}
