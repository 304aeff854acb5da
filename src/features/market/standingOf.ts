import type { ScriptMarketItem } from "../../api/scriptMarket";
import { session } from "../../api/Session";
import { cart } from "../../saved/CartController";

/** What the person has to do with a script on offer. */
export type Standing = "author" | "owner" | "buying" | "stranger";

export function standingOf({ id, userId, isPurchased }: ScriptMarketItem): Standing {
  if (userId === session.currentUser?.id) return "author";
  if (isPurchased) return "owner";
  const isInCart = cart.cartItems.some((item) => item.type === "script" && item.id === id);
  return isInCart ? "buying" : "stranger";
}
