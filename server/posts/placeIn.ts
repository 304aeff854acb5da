import type { Deed } from "../economy/DailyTasks";
import type { Fields } from "../Fields";

/** Where the caller saw the post: `circle`, or `home` for everywhere else. */
export function placeIn(body: Fields): Deed["place"] {
  return body.optionalInteger("source", { min: 0, max: 2 }) === 0 ? "circle" : "home";
}
