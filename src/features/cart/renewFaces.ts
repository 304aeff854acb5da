import { passIfGone } from "../../api/ApiError";
import { getFace, getPublicFaces } from "../../api/faces";
import { cart, createFaceCartItem } from "../../saved/CartController";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

/** Sellers remove photos, and take faces off the market: nobody is to see or order them here any more. */
export async function renewFaces(): Promise<void> {
  const faces = cart.cartItems.filter(({ type }) => type === "face");
  if (faces.length === 0) return;
  const offered = await getPublicFaces();
  for (const { id, name } of faces) {
    // The market may show only some of many.
    const face = offered.find((each) => each.id === id) ?? (await getFace(id).catch(passIfGone));
    if (face?.isPublic) await cart.renew(createFaceCartItem(face));
    else {
      await cart.removeFromCart(id, "face");
      CustomSnackBar.showCenterToast(`${name} 已下架，已从购物车移除`);
    }
  }
}
