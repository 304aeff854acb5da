import { cart, type Ware } from "../../saved/CartController";
import { usableFaces } from "../../saved/keptFaces";

/** Something from a market is the person's own now: it leaves the cart, and shows where it can be used. */
export async function noteBought({ id, type }: Ware): Promise<void> {
  await Promise.all([cart.removeFromCart(id, type), type === "face" && usableFaces.expire()]);
}
