/*
 * Adds an item to the cart, and confirms it with a toast only after `cart.addToCart` has
 * succeeded.
 */
import { haptics } from "../../platform/haptics";
import { type CartItem, cart } from "../../saved/CartController";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

export async function addToCart(item: CartItem): Promise<void> {
  haptics.light();
  await cart.addToCart(item);
  CustomSnackBar.showCenterToast(`${item.name} 已添加到购物车`);
}
