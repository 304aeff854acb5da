import type { Fields } from "../Fields";
import { Refusal } from "../Refusal";

/** The highest price of a script or a face, in yuan. The app's forms have the same limit. */
const HIGHEST_PRICE = 100_000;
/** A lower price would be rounded to 0, and so be free. */
const LOWEST_PRICE = 0.01;

export function priceIn(body: Fields): number | undefined {
  const price = body.json("price", 30);
  if (price === undefined) return undefined;
  const isPrice =
    price === 0 || (typeof price === "number" && price >= LOWEST_PRICE && price <= HIGHEST_PRICE);
  if (!isPrice) throw new Refusal(400, "请输入正确的价格");
  return Math.round(price * 100) / 100;
}
