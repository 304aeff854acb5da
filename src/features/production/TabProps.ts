/*
 * What each production tab receives, once there is a director.
 */
import type { Director } from "./Director";
import type { ProductionController } from "./ProductionController";

export interface TabProps {
  readonly controller: ProductionController;
  readonly director: Director;
}
