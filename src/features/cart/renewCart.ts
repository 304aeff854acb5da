/*
 * Brings the lines of the cart up to date with the market. Faces and scripts go through the same
 * steps: a line is matched with its present offer, then noted as bought, renewed, or removed with
 * a toast. The table of markets holds what differs between the two types, namely how offers are
 * fetched and turned into cart items.
 */
import { passIfGone } from "../../api/ApiError";
import { getFace, getPublicFaces } from "../../api/faces";
import type { FaceModel } from "../../api/FaceModel";
import { fetchScriptDetail, fetchScripts, type ScriptMarketItem } from "../../api/scriptMarket";
import {
  type CartItem,
  cart,
  createFaceCartItem,
  createScriptCartItem,
} from "../../saved/CartController";
import { noteBought } from "../../services/market/noteBought";
import { CustomSnackBar } from "../../ui/CustomSnackBar";

interface Offer {
  readonly item: CartItem;
  readonly isPurchased?: boolean | undefined;
}

interface Market {
  /** The newest offers. Older ones may be missing. */
  readonly latest: () => Promise<readonly Offer[]>;
  readonly find: (id: string) => Promise<Offer | undefined>;
}

const ofFace = (face: FaceModel): Offer => ({
  item: createFaceCartItem(face),
  isPurchased: face.isPurchased,
});

const ofScript = (script: ScriptMarketItem): Offer => ({
  item: createScriptCartItem({ ...script }),
  isPurchased: script.isPurchased,
});

const MARKETS: Record<CartItem["type"], Market> = {
  face: {
    latest: async () => (await getPublicFaces()).map(ofFace),
    async find(id) {
      const face = await getFace(id);
      // A face can still be found by its id when it isn't public; undefined then leads to its
      // removal.
      return face.isPublic ? ofFace(face) : undefined;
    },
  },
  script: {
    // This asks for page 1; a script that isn't on it is looked up by its id.
    latest: async () => (await fetchScripts(1)).items.map(ofScript),
    find: async (id) => ofScript(await fetchScriptDetail(id)),
  },
};

export async function renewCart(): Promise<void> {
  // Failures stay silent, and a failure for one type doesn't stop the other.
  await Promise.all([renew("face"), renew("script")]).catch(() => {});
}

async function renew(type: CartItem["type"]): Promise<void> {
  const lines = cart.cartItems.filter((line) => line.type === type);
  if (lines.length === 0) return;
  const { latest, find } = MARKETS[type];
  const offers = await latest();
  for (const line of lines) {
    const offer =
      offers.find(({ item }) => item.id === line.id) ?? (await find(line.id).catch(passIfGone));
    // The purchase is checked first, since a bought item still has an offer and would otherwise be
    // renewed.
    if (offer?.isPurchased) await noteBought(line);
    else if (offer) await cart.renew({ ...offer.item, data: line.data });
    else {
      await cart.removeFromCart(line.id, type);
      CustomSnackBar.showCenterToast(`${line.name} 已下架，已从购物车移除`);
    }
  }
}
