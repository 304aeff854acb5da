import { afterEach, beforeEach, expect, it } from "vitest";
import { Backend } from "../Backend";
import type { Account } from "../people/Accounts";
import { addSamples } from "../sample/addSamples";
import { samplePicturesOf } from "../sample/faces";
import { openStore } from "../store";
import type { Face } from "./Face";

const DETAILS = {
  name: "晚晴",
  description: "",
  tags: [],
  imageUrls: [],
  isPublic: false,
  price: 9,
};

let backend: Backend;
let seller: Account;
let buyer: Account;
let other: Account;

const person = (phone: string) => backend.accounts.add(backend.accounts.draft(phone));

beforeEach(() => {
  backend = new Backend(openStore(), Date.now);
  seller = person("13900000001");
  buyer = person("13900000002");
  other = person("13900000003");
});
afterEach(() => backend.storage.close());

/** A face on sale with three photos. */
async function offer() {
  const { faces, shop } = backend;
  const { id } = faces.add(seller, DETAILS);
  const face = () => faces.find(id, seller);
  const urls = (await faces.prepareImages(face(), Array(3).fill(Buffer.from("GIF89a"))))();
  await faces.change(face(), { isPublic: true });
  return {
    face,
    urls: urls as [string, string, string],
    leave: (...imageUrls: string[]) => faces.change(face(), { imageUrls }),
    order: (by: Account) => shop.buy(by, face(), "晚晴", { method: "alipay", checkoutId: "" }).id,
  };
}

const whoMayUse = (url: string) =>
  [seller, buyer, other].filter(({ id }) => backend.faces.mayUsePictures(id, [url]));
const isStored = (url: string) => !backend.facePictures.isGone(url);

it("takes no pictures of other people, by whatever address", async () => {
  const { faces } = backend;
  const { urls } = await offer();
  const own = faces.add(other, DETAILS);
  for (const url of [urls[0], urls[0].replace("/u", "/./u"), "/media/storage/a/made/b.jpg"]) {
    expect(() => faces.add(other, { ...DETAILS, imageUrls: [url] })).toThrow("自己上传的图片");
    await expect(faces.change(own, { imageUrls: [url] })).rejects.toThrow("自己上传的图片");
  }
});

it("loses the pictures of other people that it once took, and samples keep theirs", async () => {
  const { faces, orders, store } = backend;
  addSamples(backend, "all");
  const { face, urls, order } = await offer();
  orders.pay(order(buyer));
  const stored = store.collection<Face>("faces");
  const rightful = stored.all();
  const imageUrls = [urls[0], `${urls[1]}?x`, rightful[0]!.imageUrls[0]!];
  stored.put({ ...face(), id: "copy", ownerId: other.id, imageUrls });

  faces.dropForeignPictures(samplePicturesOf);
  expect(stored.all().slice(0, -1)).toEqual(rightful);
  expect(stored.get("copy")).toMatchObject({ imageUrls: [], isPublic: false });
  expect(whoMayUse(urls[0])).toEqual([seller, buyer]);
});

it("is taken from no buyer by a second face that its seller makes of the same photo", async () => {
  const { faces, orders } = backend;
  const { urls, order } = await offer();
  orders.pay(order(buyer));
  const second = faces.add(seller, { ...DETAILS, imageUrls: urls });
  expect(whoMayUse(urls[0])).toEqual([seller, buyer]);
  await faces.change(second, { imageUrls: [] });
  expect(urls.every(isStored)).toBe(true);
});

it("keeps removed photos, in their order, for those alone who had paid for it by then", async () => {
  const { faces, orders } = backend;
  const { face, urls, leave, order } = await offer();
  const [first, second, third] = urls;
  // Word of the payment is still on its way.
  orders.pay(order(buyer), 60_000);
  await leave(second);
  expect(whoMayUse(first)).toEqual([buyer]);
  orders.pay(order(other));
  await leave();

  const seen = [seller, buyer, other].map((each) => faces.picturesFor(each, face()));
  expect(seen).toEqual([[], urls, [second]]);
  expect([second, third].map(whoMayUse)).toEqual([[buyer, other], [buyer]]);
  expect(urls.every(isStored)).toBe(true);
});

it("deletes removed photos that nobody has bought, also if another device still names them", async () => {
  const { urls, leave } = await offer();
  await leave(urls[0]);
  expect(urls.map(isStored)).toEqual([true, false, false]);
  expect(await leave(...urls)).toMatchObject({ imageUrls: [urls[0]] });
});

it("deletes a removed photo that was only ordered, and takes no money for it afterwards", async () => {
  const { faces, orders } = backend;
  const { face, urls, leave, order } = await offer();
  const unpaid = order(buyer);
  await faces.change(face(), { name: "晚晴二" });
  expect(orders.withId(unpaid).state).toBe("pending");

  await leave(urls[0]);
  expect(urls.map(isStored)).toEqual([true, false, false]);
  orders.pay(unpaid);
  expect(orders.withId(unpaid).state).toBe("cancelled");
});

it("keeps a removed photo off the market, and with its buyer, if another device still names it", async () => {
  const { face, urls, leave, order } = await offer();
  backend.orders.pay(order(buyer));
  await leave(urls[1]);
  expect(await leave(...urls)).toMatchObject({ imageUrls: [urls[1]] });
  expect(backend.faces.picturesFor(buyer, face())).toEqual(urls);
});
