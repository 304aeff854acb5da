import { makeAutoObservable } from "mobx";
import type { FaceModel } from "../api/FaceModel";
import type { Decision } from "../kernel/Decision";
import { RecordReader } from "../kernel/RecordReader";
import { OwnedList } from "./OwnedList";

/** A script or face in the cart. Each can be bought only once, so there is no quantity. */
export interface CartItem {
  readonly id: string;
  readonly type: "script" | "face";
  readonly name: string;
  readonly description?: string;
  readonly price: number;
  /** A factor on the price: 0.8 takes 20 % off. */
  readonly discount?: number;
  readonly imageUrl?: string;
  /** The record with which a script was added. Empty for a face. */
  readonly data: Readonly<Record<string, unknown>>;
}

/** The total in yuan, rounded to whole cents because sums of fractions aren't exact. */
export function sumOf(prices: readonly number[]): number {
  return Math.round(prices.reduce((sum, price) => sum + price, 0) * 100) / 100;
}

export type Ware = Pick<CartItem, "id" | "type">;

function readCartItem(record: RecordReader): CartItem {
  const id = record.filledText("id");
  const type = record.text("type");
  const price = record.optionalNumber("price");
  if (id === undefined || price === undefined || (type !== "script" && type !== "face"))
    throw new TypeError("Not a cart line");
  return {
    id,
    type,
    price,
    name: record.text("name"),
    description: record.optionalText("description"),
    discount: record.optionalNumber("discount"),
    imageUrl: record.optionalText("imageUrl"),
    data: record.inner("data").source,
  };
}

export function createScriptCartItem(script: CartItem["data"]): CartItem {
  const record = new RecordReader(script);
  return {
    id: record.text("id"),
    type: "script",
    name: record.filledText("title", "name") ?? "未知剧本",
    description: record.optionalText("description"),
    price: record.optionalNumber("price") ?? 0,
    discount: record.optionalNumber("discount"),
    imageUrl: record.filledText("coverImage", "cover_image", "imageUrl", "image_url"),
    data: record.source,
  };
}

export function createFaceCartItem(face: FaceModel): CartItem {
  const { id, name, description, price, imageUrls } = face;
  const imageUrl = imageUrls[0];
  return { id, type: "face", name, description, price, ...(imageUrl && { imageUrl }), data: {} };
}

export function priceOf({ price, discount = 1 }: CartItem): number {
  return price * discount;
}

export function isSameWare(a: Ware, b: Ware): boolean {
  return a.id === b.id && a.type === b.type;
}

class CartController {
  readonly #lines = new OwnedList("cart_items", readCartItem);

  constructor() {
    makeAutoObservable(this);
  }

  /** Leaves out duplicates, which may appear when an account takes over the guest's cart. */
  get cartItems(): readonly CartItem[] {
    return this.#lines
      .read()
      .filter((item, index, all) => all.findIndex((other) => isSameWare(other, item)) === index);
  }

  get itemCount(): number {
    return this.cartItems.length;
  }

  addToCart(added: CartItem): Promise<void> {
    return this.#lines.change((items) =>
      items.some((item) => isSameWare(item, added))
        ? items.map((item) => (isSameWare(item, added) ? added : item))
        : [...items, added],
    );
  }

  removeFromCart(id: string, type: Ware["type"]): Promise<void> {
    return this.#lines.change((items) => items.filter((item) => !isSameWare(item, { id, type })));
  }

  renew(item: CartItem): Promise<void> {
    return this.#lines.change((items) =>
      items.map((former) => (isSameWare(former, item) ? item : former)),
    );
  }

  /** Sets an item's final price in yuan, from which no discount is taken any more. */
  changePrice(ware: Ware, price: number): Promise<void> {
    return this.#lines.change((items) =>
      items.map((item) => (isSameWare(item, ware) ? { ...item, price, discount: 1 } : item)),
    );
  }

  clearCart(_decision: Decision): Promise<void> {
    return this.#lines.replace([]);
  }
}

export const cart = new CartController();
