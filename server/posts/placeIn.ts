import type { Deed } from "../economy/DailyTasks";
import type { Fields } from "../Fields";

/** The part of the app in which the caller saw the post. */
export function placeIn(body: Fields): Deed["place"] {
  return body.optionalInteger("source", { min: 0, max: 2 }) === 0 ? "circle" : "home";
}
