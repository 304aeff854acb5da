import type { Fields } from "../Fields";
import { Refusal } from "../Refusal";

/** The highest price of a script or a face, in yuan. The app's forms have the same limit. */
const HIGHEST_PRICE = 100_000;

export function priceIn(body: Fields): number | undefined {
  const price = body.json("price", 30);
  if (price === undefined) return undefined;
  if (typeof price !== "number" || !(price >= 0 && price <= HIGHEST_PRICE))
    throw new Refusal(400, "请输入正确的价格");
  return Math.round(price * 100) / 100;
}
