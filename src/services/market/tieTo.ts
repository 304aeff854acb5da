import { isMe } from "../../api/isMe";
import { cart, isSameWare, type Ware } from "../../saved/CartController";
import { wasBoughtHere } from "./noteBought";

/** What an item on offer is to the person who looks at it. */
export type Tie = "own" | "bought" | "inCart" | "new";

interface Offer {
  readonly id: string;
  readonly userId: string;
  readonly isPurchased?: boolean;
}

export function tieTo({ id, userId, isPurchased }: Offer, type: Ware["type"]): Tie {
  if (isMe(userId)) return "own";
  if (isPurchased ?? wasBoughtHere({ id, type })) return "bought";
  return cart.cartItems.some((item) => isSameWare(item, { id, type })) ? "inCart" : "new";
}
