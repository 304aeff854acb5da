/*
 * Checks against a test server that renewing the cart follows what has happened to its goods since
 * they were added. Account 0 sells and account 1 buys. The tests put offers into the buyer's cart,
 * change them from outside the cart, and compare the lines that remain after a renewal.
 */
import { beforeEach, expect, it } from "vitest";
import { deleteFaceImages, updateFace, uploadFaceImage } from "../../api/faces";
import { createScript, deleteScript, purchaseScript } from "../../api/scriptMarket";
import { decided } from "../../api/testDecision";
import { makeFace } from "../../api/testFace";
import { plainFile } from "../../api/testPlainFile";
import { useTestServer } from "../../api/testServer";
import { cart, createFaceCartItem, createScriptCartItem } from "../../saved/CartController";
import { renewCart } from "./renewCart";

const server = useTestServer({ samples: "people" });
beforeEach(() => server.signIn(0));

/** Does something as the seller. Returns what the buyer then sees in the cart. */
async function after(deed: () => Promise<unknown>) {
  // The deed needs the seller's session, while the renewal must run in the buyer's, whose cart is
  // returned.
  await server.signIn(0);
  await deed();
  await server.signIn(1);
  await renewCart();
  return cart.cartItems;
}

it("drops deleted photos and withdrawn faces from the cart", async () => {
  const details = { name: "晚晴", description: "", tags: [], isPublic: true, price: 9 };
  const face = await makeFace(details);
  const [first] = face.imageUrls;
  const second = await uploadFaceImage(face.id, plainFile("GIF89a", "b.gif"), "second");
  // The face must have both photos before the buyer adds it, so that losing the first still leaves
  // one to show.
  await updateFace(face, { ...details, imageUrls: [first!, second] }, decided());
  await server.signIn(1);
  await cart.addToCart(createFaceCartItem(face));

  expect(await after(() => deleteFaceImages(face.id, [first!], decided()))).toMatchObject([
    { id: face.id, price: 9, imageUrl: second },
  ]);
  expect(await after(() => deleteFaceImages(face.id, [second], decided()))).toEqual([]);
});

/**
 * The title also serves as the project's id, so a second offer of "一" belongs to the same project
 * as the first and can change its price.
 */
function offer(title: string, price: number) {
  const common = { genre: "爱情", description: "旧信", tags: [], scriptData: {}, isPublic: true };
  return createScript({ ...common, title, price, projectId: title }, decided());
}

it("updates the price of a script, and drops scripts that were deleted or bought elsewhere", async () => {
  const scripts = [await offer("一", 5), await offer("二", 6), await offer("三", 0)] as const;
  const [dearer, gone, bought] = scripts;
  await server.signIn(1);
  for (const script of scripts) await cart.addToCart(createScriptCartItem({ ...script }));
  // Bought past the cart, so the line stays in it until the renewal finds the purchase.
  await purchaseScript(bought.id, { method: "alipay", checkoutId: "elsewhere" }, "once");

  const lines = await after(() => Promise.all([offer("一", 8), deleteScript(gone.id, decided())]));
  // Of the three lines one is left: "一", which went from 5 to 8 under its old id.
  expect(lines).toMatchObject([{ id: dearer.id, price: 8 }]);
});
