/*
 * Checks who sees which photos of a face, and under which addresses, while its seller edits it and
 * others order and pay for it. Each test starts with offer, which puts a face with three photos on
 * sale and returns helpers bound to that face. The photos are told apart by their last character,
 * so lists such as ["1", "2", "3"] compare contents and order even where addresses have changed.
 */
import { text } from "node:stream/consumers";
import { afterEach, beforeEach, expect, it } from "vitest";
import { Backend } from "../Backend";
import type { Account } from "../people/Accounts";
import { openStore } from "../store";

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

// Each test gets its own store and people, so no orders or pictures carry over.
beforeEach(() => {
  backend = new Backend(openStore(), Date.now);
  seller = person("13900000001");
  buyer = person("13900000002");
  other = person("13900000003");
});
afterEach(() => backend.storage.close());

async function offer() {
  const { faces, shop } = backend;
  const { id } = faces.add(seller, DETAILS);
  // Looks the face up anew at each call, so that a test sees the state after the latest change.
  const face = () => faces.find(id, seller);
  // The beginning "GIF89a" passes the check of the file type, and the digit after it identifies
  // the photo.
  const photos = ["GIF89a1", "GIF89a2", "GIF89a3"].map((photo) => Buffer.from(photo));
  // Awaiting prepareImages isn't enough: the function that it gives must be called to get the
  // addresses and have the photos on the face.
  const urls = (await faces.prepareImages(face(), photos))();
  await faces.change(face(), { isPublic: true });
  return {
    face,
    urls: urls as [string, string, string],
    // The addresses given are the whole new list, so any photo not named is removed, and a call
    // without arguments removes them all.
    leave: (...imageUrls: string[]) => faces.change(face(), { imageUrls }),
    // This only places the order. A test has to pay it with orders.pay before the visitor counts
    // as a buyer.
    order: (by: Account) => shop.buy(by, face(), "晚晴", { method: "alipay", checkoutId: "" }).id,
    shownTo: (visitor: Account) =>
      Promise.all(faces.picturesFor(visitor, face()).map(async (url) => (await read(url)).at(-1))),
  };
}

/**
 * Throws if the picture is gone, so shownTo also proves that each picture it lists can be read.
 */
const read = (url: string) => text(backend.facePictures.get(url.split("/").at(-1)!)!.bytes);
const whoMayUse = (url: string) =>
  [seller, buyer, other].filter(({ id }) => backend.faces.mayUsePictures(id, [url]));
/**
 * Tells whether the address still has a record. A photo may live on under another address when
 * this is false.
 */
const isStored = (url: string) => !backend.facePictures.isGone(url);

it("takes no pictures of other people, by whatever address", async () => {
  const { faces } = backend;
  const { urls } = await offer();
  const own = faces.add(other, DETAILS);
  // The second address names the same picture by a detour, "/media/./uploads/…", and the third
  // points into the storage directly.
  for (const url of [urls[0], urls[0].replace("/u", "/./u"), "/media/storage/a/made/b.jpg"]) {
    // add throws at once while change returns a promise that rejects, hence the two forms.
    expect(() => faces.add(other, { ...DETAILS, imageUrls: [url] })).toThrow("自己上传的图片");
    await expect(faces.change(own, { imageUrls: [url] })).rejects.toThrow("自己上传的图片");
  }
});

it("keeps a face's photos for its buyers when the seller makes a second face of them", async () => {
  const { faces, orders } = backend;
  const { urls, leave, order, shownTo } = await offer();
  orders.pay(order(buyer));
  const second = faces.add(seller, { ...DETAILS, imageUrls: urls });
  expect(whoMayUse(urls[0])).toEqual([seller, buyer]);
  await leave(urls[0]);
  // Now neither face shows the second and third photo, so their addresses end. The buyer still
  // sees both, under new ones.
  await faces.change(second, { imageUrls: [] });
  expect(urls.map(isStored)).toEqual([true, false, false]);
  expect(await shownTo(buyer)).toEqual(["1", "2", "3"]);
});

it("keeps removed photos, in their order, only for buyers who had paid by then", async () => {
  const { faces, orders } = backend;
  const { face, urls, leave, order, shownTo } = await offer();
  // The payment would be reported a minute later.
  orders.pay(order(buyer), 60_000);
  // Photos 1 and 3 go while only buyer has paid, so other, who pays afterwards, gets just photo 2.
  await leave(urls[1]);
  orders.pay(order(other));
  await leave();

  expect(await Promise.all([seller, buyer, other].map(shownTo))).toEqual([
    [],
    ["1", "2", "3"],
    ["2"],
  ]);
  // The list is in the buyer's order: photos 1 and 3 are for buyer alone, and photo 2 is for both
  // who paid before it went. The seller may use none of them any more.
  const owners = faces.picturesFor(buyer, face()).map(whoMayUse);
  expect(owners).toEqual([[buyer], [buyer, other], [buyer]]);
  // The former addresses must end, as others may have kept them.
  expect(urls.some(isStored)).toBe(false);
});

it("deletes removed photos that nobody has bought, also if another device still sends their addresses", async () => {
  const { urls, leave } = await offer();
  await leave(urls[0]);
  expect(urls.map(isStored)).toEqual([true, false, false]);
  // The ended addresses are dropped from the list without an error, and the deleted photos don't
  // come back.
  expect(await leave(...urls)).toMatchObject({ imageUrls: [urls[0]] });
});

it("deletes a removed photo that was only ordered, and takes no money for it afterwards", async () => {
  const { faces, orders } = backend;
  const { face, urls, leave, order } = await offer();
  const unpaid = order(buyer);
  // A new name leaves an open order as it is, unlike the removal of photos below.
  await faces.change(face(), { name: "晚晴二" });
  expect(orders.withId(unpaid).state).toBe("pending");

  await leave(urls[0]);
  // An order that isn't paid gives no claim to the photos, so they are deleted and not kept under
  // new addresses.
  expect(urls.map(isStored)).toEqual([true, false, false]);
  orders.pay(unpaid);
  expect(orders.withId(unpaid).state).toBe("cancelled");
});

it("hides photos that were added to a private face from its buyers until it is on offer again", async () => {
  const { faces, orders } = backend;
  const { face, urls, leave, order, shownTo } = await offer();
  orders.pay(order(buyer));
  await faces.change(face(), { isPublic: false });
  const [added] = (await faces.prepareImages(face(), [Buffer.from("GIF89a4")]))();
  // The addresses in urls ended when the face became private, yet they still lead to the same
  // photos, so only the new one counts as added.
  await leave(added!, ...urls);
  expect(await Promise.all([seller, buyer].map(shownTo))).toEqual([
    ["4", "1", "2", "3"],
    ["1", "2", "3"],
  ]);
  expect(whoMayUse(added!)).toEqual([seller]);

  await leave(added!, urls[1], urls[2]);
  // Photo 1 has been removed by the seller but was paid for, so the buyer's view doesn't change.
  expect(await shownTo(buyer)).toEqual(["1", "2", "3"]);
  await faces.change(face(), { isPublic: true });
  // The buyer had photo 1 in first place, and it stays there, before the 4, 2 and 3 now on offer.
  expect(await shownTo(buyer)).toEqual(["1", "4", "2", "3"]);
});

it("gives a face's photos new addresses once it is private, and keeps them for owner and buyers", async () => {
  const { faces, orders } = backend;
  const { face, urls, leave, order, shownTo } = await offer();
  orders.pay(order(buyer));
  await faces.change(face(), { isPublic: false });
  // Going private ends all three addresses, and owner and buyer reach the photos by new ones.
  expect(urls.some(isStored)).toBe(false);
  const everything = ["1", "2", "3"];
  expect(await Promise.all([seller, buyer].map(shownTo))).toEqual([everything, everything]);
  // Another device of the seller's still sends a former address.
  await leave(urls[2]);
  // The former address of photo 3 still selects it for the seller, while the removal of the other
  // two takes nothing from the buyer.
  expect(await Promise.all([seller, buyer].map(shownTo))).toEqual([["3"], everything]);
});

it("offers an added photo once the owner puts the face on offer again, and deletes one removed before", async () => {
  const { faces, orders } = backend;
  const { face, urls, leave, order, shownTo } = await offer();
  orders.pay(order(buyer));
  const add = async (photo: string) =>
    (await faces.prepareImages(face(), [Buffer.from(photo)]))()[0]!;
  const mistaken = await add("GIF89a4");
  await add("GIF89a5");
  // The face is public all along, but neither buyers nor others see the photos added since it was
  // put on offer.
  expect(await Promise.all([buyer, other].map(shownTo))).toEqual([
    ["1", "2", "3"],
    ["1", "2", "3"],
  ]);
  await leave(...face().imageUrls.filter((url) => url !== mistaken));
  // The photo was never on offer, so no buyer has a claim to it and it can go at once.
  expect(isStored(mistaken)).toBe(false);
  expect(await shownTo(buyer)).toEqual(["1", "2", "3"]);
  // The face is public already. Sending isPublic again is what puts the remaining new photo on
  // offer.
  await faces.change(face(), { isPublic: true });
  expect(await shownTo(other)).toEqual(["1", "2", "3", "5"]);
  // The face was never private in this test, so its first photos keep their addresses.
  expect(urls.every(isStored)).toBe(true);
});

it("keeps a face on offer when all its photos are replaced by new ones", async () => {
  const { faces } = backend;
  const { face, leave, shownTo } = await offer();
  const [added] = (await faces.prepareImages(face(), [Buffer.from("GIF89a4")]))();
  const isListed = () => faces.onOffer(undefined).some(({ id }) => id === face().id);
  await leave(added!);
  // With every offered photo gone and the new one not yet on offer, the face stays public but
  // isn't listed.
  expect([face().isPublic, isListed()]).toEqual([true, false]);
  // Even the unchanged value counts as putting the face on offer, so the new photo appears.
  await faces.change(face(), { isPublic: face().isPublic });
  expect(isListed()).toBe(true);
  expect(await shownTo(other)).toEqual(["4"]);
});

it("takes no money for a face that is private again, and leaves it to buyers who had paid by then", async () => {
  const { faces, market, orders } = backend;
  const { face, order } = await offer();
  const atCashier = order(buyer);
  // The payment would be reported a minute later.
  orders.pay(order(other), 60_000);
  await faces.change(face(), { isPublic: false });
  // The buyer was still at the cashier when the face became private, so this payment buys nothing.
  orders.pay(atCashier);
  expect(orders.withId(atCashier).state).toBe("cancelled");
  expect([buyer, other].map((each) => market.hasBought(each, face()))).toEqual([false, true]);
});

it("cancels an unpaid order when the price changes", async () => {
  const { faces, orders } = backend;
  const { face, order } = await offer();
  const cheap = order(buyer);
  await faces.change(face(), { price: 100 });
  orders.pay(cheap);
  expect(orders.withId(cheap).state).toBe("cancelled");
  // A fresh order takes the new price, while the one placed at 9 yuan can't be paid any more.
  expect(orders.withId(order(buyer)).yuan).toBe(100);
});

it("keeps a removed photo only for its buyer, also if another device still sends its address", async () => {
  const { urls, leave, order, shownTo } = await offer();
  backend.orders.pay(order(buyer));
  await leave(urls[1]);
  // Photos 1 and 3 still exist for the buyer, but their former addresses don't bring them back to
  // the face. This differs from a face made private, whose old addresses lead on.
  expect(await leave(...urls)).toMatchObject({ imageUrls: [urls[1]] });
  expect(await shownTo(buyer)).toEqual(["1", "2", "3"]);
});
