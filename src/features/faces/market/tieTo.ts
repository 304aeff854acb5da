import type { FaceModel } from "../../../api/FaceModel";
import { session } from "../../../api/Session";
import { cart, isSameWare } from "../../../saved/CartController";

/** What a face on offer is to the person who looks at it. */
export type Tie = "own" | "bought" | "inCart" | "new";

export function tieTo({ id, userId, isPurchased }: FaceModel): Tie {
  if (userId === session.currentUser?.id) return "own";
  if (isPurchased) return "bought";
  return cart.cartItems.some((item) => isSameWare(item, { id, type: "face" })) ? "inCart" : "new";
}
