import type { Fields } from "../Fields";
import { Refusal } from "../Refusal";

/** What a script or a face may cost at most, in yuan. The app's forms know it too. */
const HIGHEST_PRICE = 100_000;

/** In yuan, with two decimals at most. */
export function priceIn(body: Fields): number | undefined {
  const price = body.json("price", 30);
  if (price === undefined) return undefined;
  if (typeof price !== "number" || !(price >= 0 && price <= HIGHEST_PRICE))
    throw new Refusal(400, "请输入正确的价格");
  return Math.round(price * 100) / 100;
}
