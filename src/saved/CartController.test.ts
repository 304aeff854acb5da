/*
 * Puts items through the shared cart, and turns loose market records into cart lines. The import
 * supplies the IndexedDB for the storage, which has to be initialised before the cart is used.
 */
import "fake-indexeddb/auto";
import { beforeAll, expect, test } from "vitest";
import { GStorage } from "../storage/GStorage";
import { type CartItem, cart, createScriptCartItem, priceOf } from "./CartController";
import { decided } from "../api/testDecision";

beforeAll(() => GStorage.init());

test("an item is in the cart once, at its newest price", async () => {
  const script = createScriptCartItem({ id: 7, title: "雾港来信", price: 10 });
  const face: CartItem = { id: "7", type: "face", name: "阿澜", price: 30, data: {} };
  // The script comes twice, and the second one takes the first one's place: 10 × 0.8 = 8. The face
  // stays, because the same id with another type is another item.
  await Promise.all(
    [script, face, { ...script, discount: 0.8 }].map((item) => cart.addToCart(item)),
  );

  expect(cart.cartItems.map((item) => item.type)).toEqual(["script", "face"]);
  expect(cart.cartItems.map(priceOf)).toEqual([8, 30]);

  await cart.removeFromCart("7", "script");
  expect(cart.cartItems).toEqual([face]);
  await cart.clearCart(decided());
  expect(cart.cartItems).toEqual([]);
});

// An empty text counts as missing, so the second record takes its picture from `image_url`.
test.each([
  [{ title: "雾港来信", name: "x", coverImage: "a", image_url: "b" }, "雾港来信", "a"],
  [{ name: "夜航", coverImage: "", image_url: "b" }, "夜航", "b"],
  [{}, "未知剧本", undefined],
])("a market script %j becomes a line", (script, name, imageUrl) => {
  expect(createScriptCartItem(script)).toMatchObject({ name, imageUrl, price: 0, data: script });
});
