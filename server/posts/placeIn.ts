import type { Deed } from "../economy/DailyTasks";
import type { Fields } from "../Fields";

/** `home` stands for every place but the circle. */
export function placeIn(body: Fields): Deed["place"] {
  return body.optionalInteger("source", { min: 0, max: 2 }) === 0 ? "circle" : "home";
}
